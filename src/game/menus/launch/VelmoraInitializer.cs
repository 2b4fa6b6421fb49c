using TrophySystem;
using Velmora.Analytics;
using VelMora.Extensions;
using Vorel.Achievements;
using Vorel.Audio.Interop;
using Vorel.Initialization;
using Vorel.UpdatingUtility;

namespace Velmora;

/// <summary>Initializes the game's managers and tables once all modules are ready. No screen opens before.</summary>
public class VelmoraInitializer : GameInitializer
{
    public override void InitializeGame()
    {
        CustomSaveManager.PrewarmInstance();
        NativeAudio.SetRingSilentSwitch(false);
        LocaleUpdateInitializer.SetLocaleUponVersionUpdate();
        CustomAudioManager.Instance.CustomInitialize();
        Reminder.PrewarmInstance();
        StoreExtensions.InitializeCharacterEmberPacks();
        CustomAchievementManager.Instance.Initialize();
        EmberManager.PrewarmInstance();
        ValidationInfo report = LoadRideData();
        CharacterHairManager.Kill();
        CharacterHairManager.Instance.Initialize();
        TrophyManager.Kill();
        TrophyManager.PrewarmInstance();
        GameStatistics.Kill();
        GameStatistics.PrewarmInstance();
        StableDataManager.Instance.Initialize();
        CloudProgress.LoadWhenReady();

        foreach (string message in report.ErrorMessages) Log.Error(message);
        foreach (string message in report.WarningMessages) Log.Warning(message);
        foreach (string message in report.LogMessages) Log.Info(message);

        TieredOptimizationHelper.SetFrameRate();
        StoreExtensions.InitializeCharacterEmberPacks();
        TryRun(VelmoraAnalyticsUserProperties.Initialize);
        RideSaver.RecoverInterruptedRide();
    }

    static ValidationInfo LoadRideData()
    {
        ValidationInfo report = ObstacleManager.Reload();
        report.Merge(SegmentManager.Reload());
        report.Merge(SegmentSequencerManager.Reload());
        report.Merge(BiomeManager.Reload());
        return report;
    }

    // An error in analytics must not keep the game from starting.
    static void TryRun(Action step)
    {
        try
        {
            step();
        }
        catch (Exception error)
        {
            Log.Error(error);
        }
    }
}
