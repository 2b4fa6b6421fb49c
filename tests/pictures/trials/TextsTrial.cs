using Engine;
using Velmora.Stage;
using Vorel.Core;
using Vorel.Localization.Locales;
using Vorel.Localization.Services;
using Vorel.UI.Components;

namespace Velmora.Tests.Pictures;

/// <summary>A screen of labels that changes its language while it is open and remembers it.</summary>
sealed class TextsTrial : StageModule
{
    internal static readonly (string id, string name)[] Languages = [("en", "English"), ("fr", "Français"), ("es", "Español"), ("de", "Deutsch")];

    public override void Register(AssetRegistry registry)
    {
        // Only English has this text; the other languages fall back to it.
        registry.AddAsset("Configs/Localization/en/trial", () => new TextAsset("""{"TRIAL_FALLBACK":"Only English has this line."}"""));
        registry.AddScene("TextsTrial", () =>
        {
            var root = Prompt.Screen("TextsTrial", 0xBFE3C8);
            root.Add<TextsTrialView>();
            string[] keys = ["APP_TITLE", "QUIT_CONFIRMATION_MESSAGE",
                "CONFIRM_BUTTON_MSG", "CANCEL_BUTTON_MSG", "STAR_FLOWER_NAME", "NO_INTERNET_POPUP_MSG", "TRIAL_FALLBACK"];
            for (int i = 0; i < keys.Length; i++) Ui.LocalizedLabel(root, keys[i], keys[i], 0, 290 - i * 64, 900, 56, i == 0 ? 40 : 24);
            for (int i = 0; i < Languages.Length; i++)
            {
                float x = -390 + i * 260;
                Ui.Button(root, Languages[i].id, "Flat", x, -270, atlas: InterfaceAtlas.Backgrounds);
                Ui.Label(root, Languages[i].name, Languages[i].name, x, -270, 220, 60, 22, z: -1);
            }
            Ui.Finish(root);
        });
    }
}

sealed class TextsTrialView : Component
{
    protected override void OnCreated() => Trial.Begin();

    protected override void OnFirstFrame()
    {
        foreach (var (id, _) in TextsTrial.Languages) Node.FindChild(id)!.Get<UIButton>()!.ButtonFiredResponse += () => Choose(Locale.Parse(id)!);
    }

    static void Choose(Locale locale)
    {
        var texts = CoreServices.Get<ILocalizationService>()!;
        texts.PreferredLocale = locale;
        texts.Locale = locale;
    }
}
