using Vorel.DeepLinks;
using Vorel.Flow;

namespace Velmora;

/// <summary>Deep links to a horse, the great tree or the stable. They are opened by the icons of the cross-promotion tray and hub,
/// or passed at program start.</summary>
public sealed class MenuDeepLinks : IDeepLinkHandler
{
    // Views that a link may leave: the player loses nothing there.
    static readonly string[] s_interruptibleViews = ["LANDING_PAGE", "TREETOP", "TROPHY_MENU", "SETTINGS"];

    static readonly Action<MainMenuView> s_openTree = menu => menu.GoToTree();
    static Action<MainMenuView>? s_pending;
    static MenuDeepLinks() => Statics.OnReset(() => s_pending = null);

    [DeepLink("velmora://horse")]
    static void OpenHorse(string horse)
    {
        if (eCharacterId.ALL.Find(it => it.Value == horse) is { } id) Navigate(menu => menu.ShowHorse(id), "CHARACTER_NAME_" + VoiceoverResourcesData.NameOf(id));
    }

    [DeepLink("velmora://treetop")]
    static void OpenTree() => Navigate(s_openTree, FinishRideLine);

    [DeepLink("velmora://stable")]
    static void OpenStable() => Navigate(menu => menu.GoToStable(), FinishRideLine);

    // Silent during a payoff, which leads there anyway.
    static string FinishRideLine => PayoffController.IsInPayoff ? "" : VoiceoverResourcesData.KEEP_GOING;

    // The main menu opens all links. During a ride the link waits for its end, and a voice confirms it.
    // Ignored until a new player has completed the first ride.
    static void Navigate(Action<MainMenuView> action, string voice)
    {
        if (FlowManager.Current is not { } flow || !CustomSaveManager.Instance.HasCompletedNewFtux) return;
        s_pending = action;
        if (flow.CurrentView is MainMenuView menu) menu.RestartPresentations();
        else if (!PayoffController.IsInPayoff && s_interruptibleViews.Contains(flow.CurrentView?.Key)) flow.TriggerAction("GO_TO_MAIN_MENU");
        else VoiceoverEventHandler.PlayVO(VoiceoverEventHandler.GetVoiceoverResource(voice), null, null);
    }

    /// <summary>Does this once the menu is at rest, unless a newer link has come in.</summary>
    public static void Continue(MainMenuView menu, Action<MainMenuView> action)
    {
        s_pending ??= action;
        menu.RestartPresentations();
    }

    /// <summary>Drops the pending link when the player goes elsewhere, such as to a stable or on another ride:
    /// opened later, the page would come as a surprise.</summary>
    public static void CancelPending() => s_pending = null;

    /// <summary>Drops a pending link to the tree, which is shown after a flower anyway.</summary>
    public static void CancelPendingTree()
    {
        if (s_pending == s_openTree) s_pending = null;
    }

    /// <summary>Opens the pending link. Returns false if there is none.</summary>
    public static bool RunPending(MainMenuView menu)
    {
        var action = Pending.Take(ref s_pending);
        action?.Invoke(menu);
        return action != null;
    }
}
