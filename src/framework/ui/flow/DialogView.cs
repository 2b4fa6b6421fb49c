using Vorel.UI.Components.Text;

namespace Vorel.Flow;

/// <summary>A dialog with 3D texts, filled from the parameters of the action that opened it.</summary>
public class DialogView : View
{
    public const string TitleKey = "TITLE", MessageKey = "MESSAGE", YesButtonKey = "YES_BUTTON", NoButtonKey = "NO_BUTTON", IsLocalizedKey = "IS_LOCALIZED";

    [Stored] public WorldText? Title, Message, SingleMessage, YesButton, NoButton;

    protected override void OnCreated()
    {
        base.OnCreated();
        foreach (var worldText in (WorldText?[])[Title, Message, SingleMessage, YesButton, NoButton])
            worldText?.Text = "";
    }

    public override void OnViewLoaded(FlowParameters? parameters)
    {
        base.OnViewLoaded(parameters);
        bool isLocalized = parameters?.GetValueOrDefault(IsLocalizedKey) is true;
        string Read(string key)
        {
            string text = GetText(parameters, key);
            return isLocalized && text != "" ? GetLocalizedText(text, text) : text;
        }

        string title = Read(TitleKey), message = Read(MessageKey);
        if (title == "" != (message == "")) SetText(SingleMessage, title + message);
        else
        {
            SetText(Title, title);
            SetText(Message, message);
        }
        SetText(YesButton, Read(YesButtonKey));
        SetText(NoButton, Read(NoButtonKey));
    }

    /// <summary>Texts in data files contain line breaks as "\n" in two characters.</summary>
    public virtual string GetText(FlowParameters? parameters, string key) =>
        parameters?.GetValueOrDefault(key) is string text ? text.Replace("\\n", "\n") : "";

    public virtual void SetText(WorldText? textMesh, string text)
    {
        if (textMesh != null && text != "") textMesh.Text = text;
    }

    public static string GetLocalizedText(string key, string defaultValue) => LocalizedTextUtility.GetLocalizedText(key, defaultValue);
}
