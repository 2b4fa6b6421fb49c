// For developers: one small button that begins everything anew.
using VelMora.Extensions;
using Vorel.Achievements;
using Vorel.TouchInput;
using Vorel.UI.Components;

namespace Velmora;

/// <summary>Stands on the treetop view's object. Only developers' builds place it there.</summary>
public class TreetopProdDebug : Component
{
    public const string LABEL = "Force Reset\nEVERYTHING";
    const float ScreenParts = 20, Widening = 1.2f, HalfWidth = 512, HalfHeight = 384, Near = -190;

    protected override void OnFirstFrame()
    {
        float high = 2 * HalfHeight / ScreenParts, wide = high * Widening;
        var node = new Node("ForceReset", Node) { LocalPosition = new(wide / 2 - HalfWidth, HalfHeight - high / 2, Near), Layer = Layers.Named("GUI") };
        node.Add<BoxCollider>().Size = new Vector3(wide, high, 1);
        var words = node.Add<WorldText>();
        words.Text = LABEL;
        words.Anchor = Anchor.Middle;
        words.FontSize = 10;
        words.Size = high / 5;
        var button = node.Add<UIButton>();
        button.MuteSFX = true;
        button._touchPriority = TouchPriority.Interface1;
        button.ButtonFiredResponse += ResetEverything;
    }

    public void ResetEverything()
    {
        TouchManager.Instance.CancelAllTouches();
        GenericFunctions.ForgetProgress();
        EmberManager.Instance.SetTotalEmbers(0);
        foreach (var horse in eCharacterId.ALL) StoreExtensions.ResetCharacterEmberPurchase(horse);
        StableDataManager.Instance.LockAllItems();
        if (Node.Get<TreetopView>() is not { } view) return;
        view.TreetopEvolution?.Initialize();
        view.TreetopController.Initialize(CustomAchievementManager.Instance.GetProgressionState(), false);
    }
}
