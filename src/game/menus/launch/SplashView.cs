using Vorel.Videos;

namespace Velmora;

/// <summary>The studio's logo, shorter for players who have started the game before.</summary>
public class SplashView : VideoView
{
    [Stored] public VideoResource? m_ShortVideo;

    protected override void Begin()
    {
        if (FTUXTransitionView.HasStartedBefore) Resource = m_ShortVideo ?? Resource;
        base.Begin();
    }
}
