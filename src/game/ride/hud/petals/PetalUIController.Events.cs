using Vorel.Advertising;

namespace Velmora;

/// <summary>What happens when the goal is near: a voice-over is triggered and a rewarded ad preloaded.</summary>
public partial class PetalUIController
{
    const string SuccessState = "SUCCESSFULRUN_STATE";
    const int PETAL_LEFT_TO_START_PRELOAD = 30;

    // Sent again with every petal from here on: the voice-over handler decides when to respond.
    void AnnounceFinalRun() =>
        m_PlayerContext.NotifyObservers(finalRunParameters ??= VoiceoverEventHandler.BuildParameters(PlayerContext.FINAL_RUN_VO, RideDefinition));

    Dictionary<string, object?>? finalRunParameters;

    void PreloadRewardedAd(int goal)
    {
        if (RequestRewardAdCache || goal - PetalsCollected > PETAL_LEFT_TO_START_PRELOAD || !CustomSaveManager.Instance.HasCompletedNewFtux) return;
        RequestRewardAdCache = true;
        if (RewardedAd.IsAvailable(DoubleEmbersPopupView.DOUBLE_EMBERS_LOCATION))
            AdvertisementHelper.PreloadAdvertisement(DoubleEmbersPopupView.DOUBLE_EMBERS_LOCATION, false);
    }
}
