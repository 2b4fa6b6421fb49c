using Vorel.Videos;

namespace Velmora;

/// <summary>The maker's sign. Who has played before sees it briefly.</summary>
public class SplashView : VideoView
{
    [Stored] public VideoResource? m_Brief;

    protected override void Begin()
    {
        if (FTUXTransitionView.HasStartedBefore) Resource = m_Brief ?? Resource;
        base.Begin();
    }
}
