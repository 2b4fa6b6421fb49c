using Vorel.Flow;

namespace Velmora.Stage;

/// <summary>Blurs the world behind a popup until it closes. Without names, any popup counts.</summary>
sealed class BlurBehindPopups : Component
{
    const float BlurTime = 0.25f, UnblurDelay = 0.1f;               // another popup often follows at once

    [Stored] public BlurEffect Blur = null!;
    [Stored] public List<string> Popups = [];
    bool isBlurred;
    float timeSinceClosed;

    public static void Make(Camera camera, params string[] popups)
    {
        var it = camera.Node.Add<BlurBehindPopups>();
        it.Blur = TrophyScene.AddBlur(camera);
        it.Popups = [.. popups];
        it.Blur.Enabled = false;
    }

    protected override void OnFrame()
    {
        bool shouldBlur = false;                                    // also while another page covers that popup
        if (FlowManager.Current is { } flow)
        {
            shouldBlur = Popups.Count == 0 && MenuState.IsCovered;
            foreach (string popup in Popups) shouldBlur |= flow.IsViewOnTheStack(popup);
        }
        timeSinceClosed = shouldBlur ? 0 : timeSinceClosed + Time.RealDelta;
        if (shouldBlur == isBlurred || isBlurred && timeSinceClosed < UnblurDelay) return;
        isBlurred = shouldBlur;
        if (isBlurred) Blur.Blur(BlurTime);
        else Blur.UnBlur(BlurTime);
    }
}

/// <summary>Hides controls that would do nothing: under a popup, and while the tree celebrates by itself. Popups have a fairy of their own.</summary>
sealed class HideCoveredUi : Component
{
    [Stored] public Node Controls = null!;
    [Stored] public FairyGuideBehaviour Fairy = null!;
    (View? front, bool isUseful) last = (null, false);

    protected override void OnFrame()
    {
        if (FlowManager.Current is not { } flow) return;
        var front = flow.CurrentView;
        var now = (front, isUseful: front is null or TreetopView { CanLeave: true });
        if (now == last) return;
        last = now;
        Controls.LocalScale = now.isUseful ? Vector3.One : default;
        if (now.isUseful) Controls.Find<EmberUIController>()?.UpdateEmberCounter(0);         // a present may have added embers
        if (Fairy.FairyGuide is not { } fairy) return;
        fairy.EnableBody(front is null or TreetopView);
        fairy.ParticlesActive = front is null or TreetopView;
    }
}
