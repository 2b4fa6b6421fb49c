using Vorel.Audio.Voiceovers;
using Vorel.Flow;

namespace Velmora.Stage;

/// <summary>Says what a page is about as it opens, for those who cannot read its title.</summary>
sealed class OpeningWords : ViewComponent
{
    [Stored] public VoiceoverBehaviour? m_Words;

    public static void Put(Node page, string line)
    {
        var it = page.Add<OpeningWords>();
        it.m_Words = page.Add<VoiceoverBehaviour>();
        it.m_Words._voiceover = VoiceoverEventHandler.GetVoiceoverResource(line);
    }

    public override void OnViewOpened()
    {
        VoiceoverManager.Current?.Stop();                                                  // a question does not wait for the end of a story
        m_Words?.Play();
    }

    // What was answered is not asked any more, not even while the page leaves.
    public override void CloseView(FlowParameters? parameters) => VoiceoverManager.Current?.Stop();
}
