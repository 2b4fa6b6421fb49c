using Vorel.Achievements;
using Vorel.Flow;

namespace Velmora.Stage;

/// <summary>The place behind a popup goes soft, and comes back when it closes. Without names, any popup will do.</summary>
sealed class SoftBehind : Component
{
    const float Softening = 0.25f;

    [Stored] public BlurEffect m_Blur = null!;
    [Stored] public List<string> m_Popups = [];
    bool isSoft;

    public static void Make(Camera camera, params string[] popups)
    {
        var it = camera.Node.Add<SoftBehind>();
        it.m_Blur = TrophyScene.Soften(camera);
        it.m_Popups = [.. popups];
        it.m_Blur.Enabled = false;
    }

    protected override void OnFrame()
    {
        bool isBehind = false;                                      // also under what lies on such a popup
        if (!FlowManager.IsInstanceNull)
        {
            isBehind = m_Popups.Count == 0 && MenuParts.IsCovered;
            foreach (string popup in m_Popups) isBehind |= FlowManager.Instance.IsViewOnTheStack(popup);
        }
        if (isBehind == isSoft) return;
        isSoft = isBehind;
        if (isSoft) m_Blur.Blur(Softening);
        else m_Blur.UnBlur(Softening);
    }
}

/// <summary>Signs that would do nothing are not shown: under a popup, and while the tree celebrates by itself. Popups have a fairy of their own.</summary>
sealed class RestingSigns : Component
{
    [Stored] public Node m_Signs = null!;
    [Stored] public FairyGuideBehaviour m_Fairy = null!;
    (View? front, bool celebrates) last = (null, true);

    protected override void OnFrame()
    {
        if (FlowManager.IsInstanceNull) return;
        var now = (FlowManager.Instance.CurrentView, PayoffController.IsInPayoff);
        if (now == last) return;
        last = now;
        bool isUseful = now.Item1 is null or TreetopView && (!now.IsInPayoff || CustomAchievementManager.Instance.AreAllAchievementsEarned());
        m_Signs.LocalScale = isUseful ? Vector3.One : default;
        if (isUseful) m_Signs.Find<EmberUIController>()?.UpdateEmberCounter(0);          // a present may have filled the purse
        if (m_Fairy.FairyGuide is not { } fairy) return;
        fairy.EnableBody(now.Item1 is null or TreetopView);
        fairy.ParticlesActive = now.Item1 is null or TreetopView;
    }
}
