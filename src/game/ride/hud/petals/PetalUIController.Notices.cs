using Vorel.Advertising;

namespace Velmora;

/// <summary>What others are told when the goal comes near.</summary>
public partial class PetalUIController
{
    const string SuccessState = "SUCCESSFULRUN_STATE";
    const int PETAL_LEFT_TO_START_PRELOAD = 30;

    // Said again with every petal from here on: the voice decides what it answers.
    void AnnounceFinalRun() =>
        m_PlayerContext.NotifyObservers(finalRun ??= VoiceoverEventHandler.BuildParameters(PlayerContext.FINAL_RUN_VO, RideDefinition));

    Dictionary<string, object?>? finalRun;

    void PreloadReward(int goal)
    {
        if (RequestRewardAdCache || goal - PetalsCollected > PETAL_LEFT_TO_START_PRELOAD || !CustomSaveManager.Instance.HasCompletedNewFtux) return;
        RequestRewardAdCache = true;
        if (RewardedFilm.IsThere(DoubleEmbersPopupView.DOUBLE_EMBERS_LOCATION))
            AdvertisementHelper.PreloadAdvertisement(DoubleEmbersPopupView.DOUBLE_EMBERS_LOCATION, false);
    }
}
