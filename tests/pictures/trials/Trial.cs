using Engine;
using Velmora.Stage;
using Vorel.Cameras;
using Vorel.Core;
using Vorel.Localization.Services;
using Vorel.Saving;
using Vorel.TouchInput;

namespace Velmora.Tests.Pictures;

/// <summary>What a small screen for trying things needs around it, without the game's own start-up.</summary>
static class Trial
{
    /// <summary>What the game brings, and the small screens.</summary>
    public static List<StageModule> Stage => [.. StageModule.Of(typeof(Ui).Assembly), .. StageModule.Of(typeof(Trial).Assembly)];

    public static void Begin()
    {
        SaveManager.PrewarmInstance();
        if (CoreServices.Get<ILocalizationService>() == null) CoreServices.Set<ILocalizationService>(new LocalizationService(null));
        CameraManager.Init();
        TouchManager.PrewarmInstance();
    }
}
