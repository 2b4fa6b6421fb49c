using Vorel.DeepLinks;
using Vorel.Flow;

namespace Velmora;

/// <summary>Links that lead to a horse, to the great tree or into the stable. They stand behind the pictures of the house's own
/// shelf, or come with the program's start.</summary>
public sealed class HouseLinks : IDeepLinkHandler
{
    // Whoever plays there loses nothing by leaving.
    static readonly string[] s_free = ["LANDING_PAGE", "TREETOP", "TROPHY_MENU", "SETTINGS"];

    static readonly Action<MainMenuView> s_tree = menu => menu.GoToTree();
    static Action<MainMenuView>? s_wish;
    static HouseLinks() => Statics.OnReset(() => s_wish = null);

    [DeepLink("velmora://horse")]
    static void MeetHorse(string horse)
    {
        if (eCharacterId.ALL.Find(it => it.Value == horse) is { } id) Follow(menu => menu.Meet(id), "CHARACTER_NAME_" + VoiceoverResourcesData.NameOf(id));
    }

    [DeepLink("velmora://treetop")]
    static void SeeTree() => Follow(s_tree, RideFirst);

    [DeepLink("velmora://stable")]
    static void VisitStable() => Follow(menu => menu.VisitStable(), RideFirst);

    // After a won ride one comes there in a moment anyway.
    static string RideFirst => PayoffController.IsInPayoff ? "" : VoiceoverResourcesData.KEEP_GOING;

    // The horses' screen knows all these ways. On a ride the wish waits for its end, and a voice says that it was heard. New players ride first.
    static void Follow(Action<MainMenuView> wish, string voice)
    {
        if (FlowManager.Current is not { } flow || !CustomSaveManager.Instance.HasCompletedNewFtux) return;
        s_wish = wish;
        if (flow.CurrentView is MainMenuView menu) menu.GoOn();
        else if (!PayoffController.IsInPayoff && s_free.Contains(flow.CurrentView?.Key)) flow.TriggerAction("GO_TO_MAIN_MENU");
        else VoiceoverEventHandler.PlayVO(VoiceoverEventHandler.GetVoiceoverResource(voice), null, null);
    }

    /// <summary>Somebody went elsewhere instead: to a stable, on another ride. Later nobody would know why that page opens.</summary>
    public static void Forget() => s_wish = null;

    /// <summary>After a flower one comes there anyway.</summary>
    public static void ForgetTree()
    {
        if (s_wish == s_tree) s_wish = null;
    }

    /// <summary>What somebody wished for on the way here.</summary>
    public static bool Grant(MainMenuView menu)
    {
        var wish = Once.Take(ref s_wish);
        wish?.Invoke(menu);
        return wish != null;
    }
}
