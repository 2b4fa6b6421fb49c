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

    public virtual void RefreshText() => UpdateText(ResolvedText);

    protected override void Preload() => Node.Get<WorldText>()?.Text = ResolvedText;

    string ResolvedText => LocalizedTextUtility.GetLocalizedText(LocalizedKey, LocalizedKey) is var text
        && (text == "" || text == LocalizedKey) ? DefaultText : text;
}
