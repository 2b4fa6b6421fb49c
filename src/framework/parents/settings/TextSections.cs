using System.Text;
using Vorel.Core;
using Vorel.Localization.Locales;
using Vorel.Localization.Services;
using Vorel.Settings.Configurations;
using Vorel.UI;

namespace Vorel.Settings.Views.Sections;

/// <summary>A section with a long text, which is filled in when it opens and when the language changes.</summary>
public abstract class TextSection : SettingsSection
{
    [Stored] public VUITextContent? _text;
    protected string? PendingText;
    bool isLayoutComplete;

    protected abstract string Build(SettingsConfiguration configuration);
    public override void Initialize(SettingsConfiguration configuration) => PendingText = Build(configuration);

    protected override void RegisterDelegates()
    {
        _expandable?.OpenStarted += OnOpenStarted;
        _text?.LayoutCompleted += OnLayoutCompleted;
        if (CoreServices.Get<ILocalizationService>() is { } service) service.LocaleUpdated += OnLocaleUpdated;
    }

    protected override void UnregisterDelegates()
    {
        _expandable?.OpenStarted -= OnOpenStarted;
        _text?.LayoutCompleted -= OnLayoutCompleted;
        if (CoreServices.Get<ILocalizationService>() is { } service) service.LocaleUpdated -= OnLocaleUpdated;
    }

    void OnOpenStarted()
    {
        if (string.IsNullOrEmpty(PendingText) || _text == null) return;
        _text.Value = PendingText;
        PendingText = null;
    }

    void OnLocaleUpdated(Locale locale)
    {
        if (_configuration == null || _text == null) return;
        _text.Value = Build(_configuration);
        PendingText = null;
    }

    void OnLayoutCompleted() => isLayoutComplete = true;

    protected override void OnFrame()
    {
        if (!isLayoutComplete) return;
        isLayoutComplete = false;
        _expandable?.UpdateConstraints();
    }
}

public class HowToPlaySection : TextSection
{
    protected override string Build(SettingsConfiguration configuration)
    {
        StringBuilder text = new();
        foreach (var (question, answer) in configuration.HowToPlay)
        {
            string answerText = VUIText.GetLocalizedText(answer, "") ?? "", questionText = VUIText.GetLocalizedText(question, "") ?? "";
            if (answerText != "" && questionText != "")
            {
                foreach (string line in questionText.Split('\n')) text.Append("<b>").Append(line).Append("</b>\n");
                text.Append(answerText).Append('\n');
            }
            text.Append('\n');
        }
        return text.ToString().Trim('\n');
    }
}

public class CreditsSection : TextSection
{
    [Stored] public VUIScrollRect? _scroller;

    /// <summary>Names are shown as they are; other lines may be string table keys.</summary>
    protected override string Build(SettingsConfiguration configuration) =>
        string.Join('\n', configuration.Credits.Trim('\n').Split('\n').Select(line => line == "" ? "" : VUIText.GetLocalizedText(line, line)));
}
