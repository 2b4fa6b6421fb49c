using System.Text;
using Vorel.Core;
using Vorel.Localization.Locales;
using Vorel.Localization.Services;
using Vorel.Settings.Configurations;
using Vorel.UI;

namespace Vorel.Settings.Views.Sections;

/// A section with a long text, which it shows once it opens.
public abstract class TextSection : SettingsSection
{
    [Stored] public VUITextContent? _text;
    protected string? Waiting;
    bool isGrown;

    protected override void RegisterDelegates()
    {
        if (_expandable != null) _expandable.OpenStarted += OnOpenStarted;
        if (_text != null) _text.LayoutCompleted += OnLayoutCompleted;
    }

    protected override void UnregisterDelegates()
    {
        if (_expandable != null) _expandable.OpenStarted -= OnOpenStarted;
        if (_text != null) _text.LayoutCompleted -= OnLayoutCompleted;
    }

    void OnOpenStarted()
    {
        if (string.IsNullOrEmpty(Waiting) || _text == null) return;
        _text.Value = Waiting;
        Waiting = null;
    }

    void OnLayoutCompleted() => isGrown = true;

    protected override void OnFrame()
    {
        if (!isGrown) return;
        isGrown = false;
        if (_expandable != null) _expandable.UpdateConstraints();
    }
}

public class HowToPlaySection : TextSection
{
    public override void Initialize(SettingsConfiguration configuration) => Waiting = Build(configuration);

    static string Build(SettingsConfiguration configuration)
    {
        StringBuilder text = new();
        foreach (var (question, answer) in configuration.HowToPlay)
        {
            string told = VUIText.GetLocalizedText(answer, "") ?? "", asked = VUIText.GetLocalizedText(question, "") ?? "";
            if (told != "" && asked != "")
            {
                foreach (string line in asked.Split('\n')) text.Append("<b>").Append(line).Append("</b>\n");
                text.Append(told).Append('\n');
            }
            text.Append('\n');
        }
        return text.ToString().Trim('\n');
    }

    protected override void RegisterDelegates()
    {
        base.RegisterDelegates();
        if (CoreServices.Get<ILocalizationService>() is { } service) service.LocaleUpdated += OnLocaleUpdated;
    }

    protected override void UnregisterDelegates()
    {
        base.UnregisterDelegates();
        if (CoreServices.Get<ILocalizationService>() is { } service) service.LocaleUpdated -= OnLocaleUpdated;
    }

    void OnLocaleUpdated(Locale locale)
    {
        if (_configuration == null || _text == null) return;
        _text.Value = Build(_configuration);
        Waiting = null;
    }
}

public class CreditsSection : TextSection
{
    [Stored] public VUIScrollRect? _scroller;

    public override void Initialize(SettingsConfiguration configuration) => Waiting = configuration.Credits;
}
