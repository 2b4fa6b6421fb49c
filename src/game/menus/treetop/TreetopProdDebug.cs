// Debug tool: one small button that resets everything.
using VelMora.Extensions;
using Vorel.Achievements;
using Vorel.TouchInput;
using Vorel.UI.Components;

namespace Velmora;

/// <summary>Sits on the treetop view's node. Added in development builds only.</summary>
public class TreetopProdDebug : Component
{
    public const string LABEL = "Force Reset\nEVERYTHING";
    const float ScreenHeightDivisor = 20, AspectRatio = 1.2f, HalfWidth = 512, HalfHeight = 384, Depth = -190;

    protected override void OnFirstFrame()
    {
        float height = 2 * HalfHeight / ScreenHeightDivisor, width = height * AspectRatio;
        var node = new Node("ForceReset", Node) { LocalPosition = new(width / 2 - HalfWidth, HalfHeight - height / 2, Depth), Layer = Layers.IndexOf("GUI") };
        node.Add<BoxCollider>().Size = new Vector3(width, height, 1);
        var label = node.Add<WorldText>();
        label.Text = LABEL;
        label.Alignment = Alignment.Center;
        label.FontSize = 10;
        label.Scale = height / 5;
        var button = node.Add<UIButton>();
        button.MuteSFX = true;
        button._touchPriority = TouchPriority.Interface1;
        button.ButtonFiredResponse += ResetEverything;
    }

    public void ResetEverything()
    {
        TouchManager.Instance.CancelAllTouches();
        GenericFunctions.ResetProgress();
        EmberManager.Instance.SetTotalEmbers(0);
        foreach (var horse in eCharacterId.ALL) StoreExtensions.ResetCharacterEmberPurchase(horse);
        StableDataManager.Instance.LockAllItems();
        if (Node.Get<TreetopView>() is not { } view) return;
        view.TreetopEvolution?.Initialize();
        view.TreetopController.Initialize(CustomAchievementManager.Instance.GetProgressionState(), false);
    }
}
