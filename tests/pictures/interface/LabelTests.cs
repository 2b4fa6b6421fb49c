using System.Xml.Linq;
using Engine;
using Engine.Canvases;
using Vorel.Core;
using Vorel.Flow;
using Vorel.Localization.Locales;
using Vorel.Localization.Services;
using Vorel.UI.Components.Text;

namespace Velmora.Tests.Pictures;

/// All text fits its place in every language.
public class LabelTests
{
    static readonly string[] screens =
    [
        "GO_TO_MAIN_MENU", "GO_TO_STORE", "CLOSE", "GO_TO_DAILY_BONUS",
        "GO_TO_MAIN_MENU", "GO_TO_SETTINGS", "GO_TO_MAIN_MENU", "GO_TO_TROPHY_MENU", "GO_TO_STABLE",
        "GO_TO_GAME_SCENE", "GO_TO_PAUSE_MENU", "CLOSE", "GO_TO_INSERT_COINS", "FAIL", "GO_TO_RIDE_FAILED_MENU", "GO_TO_MAIN_MENU",
        "GO_TO_DOUBLE_EMBERS", "GO_TO_MAIN_MENU", "GO_TO_AGE_GATE", "GO_TO_MAIN_MENU",
    ];

    [Fact]
    public void Text_fits_its_box_on_every_screen_in_every_language()
    {
        using var game = WholeGame.Start(o => (o.Width, o.Height) = (1024, 768));
        game.Until(() => FlowManager.Current?.CurrentView != null, 60);
        var visitedViews = new HashSet<string>();
        var overflows = new SortedSet<string>();
        foreach (string screen in screens)
        {
            RunUntilIdle(game);
            FlowManager.Instance.TriggerAction(screen);
            CheckLabels();
        }
        game.Press(Keys.Escape);                                                          // asks whether to quit
        CheckLabels();
        Host.Quit();
        game.Frame();
        Assert.Empty(overflows);
        Assert.Equal(13, visitedViews.Count);                                             // none was skipped

        void CheckLabels()
        {
            RunUntilIdle(game);
            game.Seconds(1);
            string view = FlowManager.Instance.CurrentView?.Key ?? "none";
            visitedViews.Add(view);
            foreach (string language in (string[])["fr", "es", "de", "en"])
            {
                CoreServices.Get<ILocalizationService>()!.Locale = Locale.Parse(language)!;
                game.Frame(3);
                overflows.UnionWith(FindOverflows().Select(it => $"{view}, {language}: {it}"));
            }
            if (view == "TROPHY_MENU") overflows.UnionWith(FindLongTrophies());
        }
    }

    static void RunUntilIdle(Headless game)
    {
        game.Frame(2);
        game.Until(() => !FlowManager.Instance.IsBusy, 60);
    }

    /// Returns trophy requirements that do not fit on one line.
    static IEnumerable<string> FindLongTrophies()
    {
        var line = Node.FindEverywhere<ScrollingText>().First(it => it.Node.ActiveInTree);
        foreach (string language in (string[])["EN", "DE", "ES", "FR"])
            foreach (string text in XDocument.Parse(Resources.Load<TextAsset>($"XML/LocalizedStrings/{language}/strings")!.Text).Descendants("LocalizedString")
                .Where(it => it.Element("Key")!.Value is var key && key.StartsWith("TROPHY_", StringComparison.Ordinal) && key.EndsWith("_INFO", StringComparison.Ordinal))
                .Select(it => it.Element("Value")!.Value))
            {
                line.UpdateText(text);
                if (line.m_TextMesh.Bounds.Size.X > line.Limits.Size.X) yield return $"{language}: {text}";
            }
    }

    static IEnumerable<string> FindOverflows()
    {
        foreach (var label in Node.FindEverywhere<BoundedText>())
        {
            if (!label.Node.ActiveInTree || label.Node.Get<WorldText>() is not { Text.Length: > 0 } words || label.Node.Get<BoxCollider>() is not { } box)
                continue;
            var (size, available) = (words.Bounds.Size, box.Bounds.Size);
            if (available.X > 0 && (size.X > available.X * 1.02f || size.Y > available.Y * 1.3f))
                yield return $"{label.Node.Name} \"{words.Text}\" {size} in {available}";
        }
        foreach (var words in Node.FindEverywhere<Label>())
        {
            if (!words.Node.ActiveInTree || words.Text.Length == 0) continue;
            float height = words.LineStarts.Length * words.ActualFontSize, available = words.Node.Rect!.LocalBounds.Height;
            if (height > available * 1.1f + 1) yield return $"{words.Node.Name} \"{words.Text}\" {height} in {available}";
        }
    }
}
