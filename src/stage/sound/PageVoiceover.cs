using Vorel.Audio.Voiceovers;
using Vorel.Flow;

namespace Velmora.Stage;

/// <summary>Says what a popup is about as it opens, for children who cannot read its title. The wording varies.</summary>
sealed class PageVoiceover : ViewComponent
{
    const int RidesPerVariant = 3;                                                         // such popups appear about every third ride

    [Stored] public string Line = "";

    public static void AddTo(Node page, string line) => page.Add<PageVoiceover>().Line = line;

    public override void OnViewOpened()
    {
        if (VoiceoverManager.Current is not { } voices) return;
        voices.Stop();                                                                     // a question does not wait for a story to end
        string variant = VoiceoverEventHandler.GetVariant(Line, CustomSaveManager.Instance.RunNumber / RidesPerVariant);
        if (VoiceoverEventHandler.GetVoiceoverResource(variant) is { } line) voices.Play(line);
    }

    // Stops a question that has been answered, even while the popup is still closing.
    public override void CloseView(FlowParameters? parameters) => VoiceoverManager.Current?.Stop();
}
