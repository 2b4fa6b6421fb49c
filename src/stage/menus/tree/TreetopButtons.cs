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

    [Stored] public TreetopView m_View = null!;
    [Stored] public Camera m_Camera = null!;
    [Stored] public List<Node> m_Branches = [], m_HorseButtons = [];
    [Stored] public Node m_FairyButton = null!;
    float[] shakesUntil = [];                                    // time at which each branch stops shaking
    VoiceoverResource? lastName;

    public static void Make(TreetopView view, Camera camera, Node ui, List<Node> branches)
    {
        var it = ui.Add<TreetopButtons>();
        it.m_View = view;
        it.m_Camera = camera;
        it.m_Branches = [.. branches];
        for (int i = 0; i < branches.Count; i++)
        {
            it.m_HorseButtons.Add(CreateButton(ui, "Spot" + i, FaceSize, FaceSize, TouchPriority.Interface3));
            it.m_HorseButtons[i].Add<MeshRenderer>();                // keys skip buttons without a renderer, like the fairy's: she would fly out of the focus ring
        }
        it.m_FairyButton = CreateButton(ui, "OnFairy", FairyWidth, FairyHeight, TouchPriority.Interface2);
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
        shakesUntil = new float[m_HorseButtons.Count];
        for (int i = 0; i < m_HorseButtons.Count; i++)
        {
            int number = i;
            m_HorseButtons[i].Get<UIButton>()!.ButtonFiredResponse += () => Greet(number);
        }
        m_FairyButton.Get<UIButton>()!.ButtonFiredResponse += m_View.OnMainMenuButtonFired;
    }

    void Greet(int number)
    {
        if (Time.Now >= shakesUntil[number])
        {
            shakesUntil[number] = Time.Now + ShakeTime;             // a second punch would start from a displaced position
            Tween.Punch(m_Branches[number], V(0, 0.24f, 0), ShakeTime, scale: false, swings: 5);
            Tween.Punch(m_Branches[number].FindChild("Face")!, new(0.3f), ShakeTime, scale: true, swings: 5);
        }
        var name = VoiceoverEventHandler.GetVoiceoverResource("CHARACTER_NAME_" + VoiceoverResourcesData.NameOf(Herd.All[number].Id));
        if (lastName != null && lastName != name) VoiceoverManager.Instance.Stop(lastName);  // small hands tap faster than names are spoken
        VoiceoverEventHandler.PlayVO(lastName = name, null, null);
    }

    /// <summary>Keeps the touch areas on the horses, which another camera renders.</summary>
    protected override void OnLateFrame()
    {
        if (CameraManager.Instance.GUICamera is not { } uiCamera) return;
        for (int i = 0; i < m_HorseButtons.Count; i++)
        {
            var screenPosition = m_Camera.WorldToScreen(m_Branches[i].FindChild("Face")!.Position);
            m_HorseButtons[i].Position = uiCamera.ScreenToWorld(screenPosition with { Z = 0 }) with { Z = ButtonZ };
        }
        if (m_View.m_FairyGuide is TreetopFairyGuideBehaviour fairy) m_FairyButton.Position = fairy.CurrentFairyPosition with { Z = ButtonZ };
    }
}
