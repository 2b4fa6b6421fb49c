using Engine;
using Velmora.Stage;
using Vorel.Cameras;
using Vorel.Core;
using Vorel.Localization.Services;
using Vorel.Saving;
using Vorel.TouchInput;

namespace Velmora.Tests.Pictures;

/// <summary>Everything that a small test screen needs, without the game's own start-up.</summary>
static class Trial
{
    /// <summary>The game's modules, and those of the small screens.</summary>
    public static List<StageModule> Stage => [.. StageModule.Of(typeof(Ui).Assembly), .. StageModule.Of(typeof(Trial).Assembly)];

    public static void Begin()
    {
        SaveManager.PrewarmInstance();
        if (CoreServices.Get<ILocalizationService>() == null) CoreServices.Set<ILocalizationService>(new LocalizationService(null));
        CameraManager.Init();
        TouchManager.PrewarmInstance();
    }
}
