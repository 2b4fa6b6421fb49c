using Vorel.Audio.Voiceovers;
using Vorel.Flow;

namespace Velmora.Stage;

/// <summary>Says what a page is about as it opens, for those who cannot read its title. The next time it has other words.</summary>
sealed class OpeningWords : ViewComponent
{
    const int RidesBetween = 3;                                                            // such pages come at about every third ride

    [Stored] public string m_Line = "";

    public static void Put(Node page, string line) => page.Add<OpeningWords>().m_Line = line;

    public override void OnViewOpened()
    {
        if (VoiceoverManager.Current is not { } voices) return;
        voices.Stop();                                                                     // a question does not wait for the end of a story
        string words = VoiceoverEventHandler.InOtherWords(m_Line, CustomSaveManager.Instance.RunNumber / RidesBetween);
        if (VoiceoverEventHandler.GetVoiceoverResource(words) is { } line) voices.Play(line);
    }

    // What was answered is not asked any more, not even while the page leaves.
    public override void CloseView(FlowParameters? parameters) => VoiceoverManager.Current?.Stop();
}
