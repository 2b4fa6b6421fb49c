namespace Vorel.UI.Components.Text;

/// <summary>A fitted label that shows the text of a key in the player's language.</summary>
public class LocalizedText : BoundedText
{
    [Stored] public string DefaultText = "";
    [Stored] public string LocalizedKey = "";

    protected override void OnFirstFrame()
    {
        base.OnFirstFrame();
        RefreshText();
    }

    public virtual void SetKey(string key)
    {
        LocalizedKey = key;
        RefreshText();
    }

    public virtual void RefreshText()
    {
        string text = LocalizedTextUtility.GetLocalizedText(LocalizedKey, LocalizedKey);
        UpdateText(text == "" || text == LocalizedKey ? DefaultText : text);
    }
}
