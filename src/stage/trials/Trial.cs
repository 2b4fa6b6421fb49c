using Vorel.Cameras;
using Vorel.Core;
using Vorel.Localization.Services;
using Vorel.Saving;
using Vorel.TouchInput;

namespace Velmora.Stage;

/// <summary>What a small screen for trying things needs around it, without the game's own start-up.</summary>
static class Trial
{
    public static Node Screen(string name, int ground)
    {
        var root = new Node(name);
        var back = Prompt.Dim("Back", 1);
        back.SetParent(root);
        back.LocalPosition = new(0, 0, 50);
        back.Get<MeshRenderer>()!.SharedMaterial!.Set("_Color", Ink(Hex(ground)));
        return root;
    }

    public static void Begin()
    {
        SaveManager.PrewarmInstance();
        if (CoreServices.Get<ILocalizationService>() == null) CoreServices.Set<ILocalizationService>(new LocalizationService(null));
        CameraManager.Init();
        TouchManager.PrewarmInstance();
    }
}
