using Vorel.Audio.Voiceovers;
using Vorel.Audio.Voiceovers.Assets;
using Vorel.Cameras;
using Vorel.TouchInput;
using Vorel.UI.Components;

namespace Velmora.Stage;

/// <summary>Touch areas at the great tree: on a horse, its name is spoken and its branch shakes; the fairy leads back to the main menu, as she offers.</summary>
sealed class TreetopButtons : Component
{
    const float FaceSize = 92, FairyWidth = 130, FairyHeight = 180, ButtonZ = -60, ShakeTime = 0.9f;

    [Stored] public TreetopView View = null!;
    [Stored] public Camera Camera = null!;
    [Stored] public List<Node> Branches = [], HorseButtons = [];
    [Stored] public Node FairyButton = null!;
    float[] shakesUntil = [];                                    // time at which each branch stops shaking
    VoiceoverResource? lastName;

    public static void Make(TreetopView view, Camera camera, Node ui, List<Node> branches)
    {
        var it = ui.Add<TreetopButtons>();
        it.View = view;
        it.Camera = camera;
        it.Branches = [.. branches];
        for (int i = 0; i < branches.Count; i++)
        {
            it.HorseButtons.Add(CreateButton(ui, "Spot" + i, FaceSize, FaceSize, TouchPriority.Interface3));
            it.HorseButtons[i].Add<MeshRenderer>();                  // keys skip buttons without a renderer, like the fairy's: she would fly out of the focus ring
        }
        it.FairyButton = CreateButton(ui, "OnFairy", FairyWidth, FairyHeight, TouchPriority.Interface2);
    }

    static Node CreateButton(Node parent, string name, float width, float height, TouchPriority priority)
    {
        var node = new Node(name, parent);
        node.Add<BoxCollider>().Size = V(width, height, 1);
        var button = node.Add<UIButton>();
        button._touchPriority = priority;
        button.MuteSFX = true;
        node.Add<ButtonHitArea>();
        return node;
    }

    protected override void OnFirstFrame()
    {
        shakesUntil = new float[HorseButtons.Count];
        for (int i = 0; i < HorseButtons.Count; i++)
        {
            int number = i;
            HorseButtons[i].Get<UIButton>()!.ButtonFiredResponse += () => Greet(number);
        }
        FairyButton.Get<UIButton>()!.ButtonFiredResponse += View.OnMainMenuButtonFired;
    }

    void Greet(int number)
    {
        if (Time.Now >= shakesUntil[number])
        {
            shakesUntil[number] = Time.Now + ShakeTime;             // a second punch would start from a displaced position
            Tween.Punch(Branches[number], V(0, 0.24f, 0), ShakeTime, scale: false, swings: 5);
            Tween.Punch(Branches[number].FindChild("Face")!, new(0.3f), ShakeTime, scale: true, swings: 5);
        }
        var name = VoiceoverEventHandler.GetVoiceoverResource("CHARACTER_NAME_" + VoiceoverResourcesData.NameOf(Herd.All[number].Id));
        if (lastName != null && lastName != name) VoiceoverManager.Instance.Stop(lastName);  // small hands tap faster than names are spoken
        VoiceoverEventHandler.PlayVO(lastName = name, null, null);
    }

    /// <summary>Keeps the touch areas on the horses, which another camera renders.</summary>
    protected override void OnLateFrame()
    {
        if (CameraManager.Instance.GUICamera is not { } uiCamera) return;
        for (int i = 0; i < HorseButtons.Count; i++)
        {
            var screenPosition = Camera.WorldToScreen(Branches[i].FindChild("Face")!.Position);
            HorseButtons[i].Position = uiCamera.ScreenToWorld(screenPosition with { Z = 0 }) with { Z = ButtonZ };
        }
        if (View.m_FairyGuide is TreetopFairyGuideBehaviour fairy) FairyButton.Position = fairy.CurrentFairyPosition with { Z = ButtonZ };
    }
}
