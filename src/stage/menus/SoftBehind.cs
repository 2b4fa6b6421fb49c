using Vorel.Flow;

namespace Velmora.Stage;

/// <summary>The place behind a popup goes soft, and comes back when it closes. Without names, any popup will do.</summary>
sealed class SoftBehind : Component
{
    const float Softening = 0.25f, Between = 0.1f;                  // one popup often follows the other at once

    [Stored] public BlurEffect m_Blur = null!;
    [Stored] public List<string> m_Popups = [];
    bool isSoft;
    float alone;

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
        if (FlowManager.Current is { } flow)
        {
            isBehind = m_Popups.Count == 0 && MenuParts.IsCovered;
            foreach (string popup in m_Popups) isBehind |= flow.IsViewOnTheStack(popup);
        }
        alone = isBehind ? 0 : alone + Time.RealDelta;
        if (isBehind == isSoft || isSoft && alone < Between) return;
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
    (View? front, bool isOpen) last = (null, false);

    protected override void OnFrame()
    {
        if (FlowManager.Current is not { } flow) return;
        var front = flow.CurrentView;
        var now = (front, isUseful: front is null or TreetopView { CanLeave: true });
        if (now == last) return;
        last = now;
        m_Signs.LocalScale = now.isUseful ? Vector3.One : default;
        if (now.isUseful) m_Signs.Find<EmberUIController>()?.UpdateEmberCounter(0);          // a present may have filled the purse
        if (m_Fairy.FairyGuide is not { } fairy) return;
        fairy.EnableBody(front is null or TreetopView);
        fairy.ParticlesActive = front is null or TreetopView;
    }
}
