using Vorel.Saving;
using Vorel.Videos;

namespace Velmora.Stage;

/// <summary>The films without the way into the game: `velmora --view FilmTrial`. The saved value FILM_TIME shows one moment of the intro for
/// pictures.</summary>
sealed class FilmTrial : StageModule
{
    public override void Register(Catalogue catalogue) => catalogue.Scene("FilmTrial", () =>
    {
        var root = new Node("FilmTrial");
        root.Add<FilmShow>().m_Player = VideoScreen.Screen(root);
        Ui.Finish(root);
    });
}

sealed class FilmShow : Component
{
    [Stored] public VorelVideoPlayer m_Player = null!;
    bool isIntro;
    float shown;

    protected override void OnCreated() => Trial.Begin();

    protected override void OnFirstFrame()
    {
        m_Player.PlaybackCompleted += _ => Next();
        Next();
    }

    void Next()
    {
        m_Player.Play(Resources.Load<VideoResource>(isIntro ? VideoScreen.Intro : VideoScreen.Splash));
        isIntro = !isIntro;
    }

    protected override void OnFrame()
    {
        float wanted = SaveManager.Instance.Load("FILM_TIME", -1f);
        if (wanted < 0 || wanted == shown) return;
        shown = wanted;
        if (m_Player._player!.Video?.Name != "Intro") m_Player.Play(Resources.Load<VideoResource>(VideoScreen.Intro));
        m_Player._player.Position = wanted;
    }
}
