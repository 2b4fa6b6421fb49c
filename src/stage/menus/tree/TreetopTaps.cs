using Vorel.Audio.Voiceovers;
using Vorel.Audio.Voiceovers.Assets;
using Vorel.Cameras;
using Vorel.TouchInput;
using Vorel.UI.Components;

namespace Velmora.Stage;

/// <summary>What answers a finger at the great tree: each horse says its name and shakes its branch, and the fairy keeps her word and leads home.</summary>
sealed class TreetopTaps : Component
{
    const float Face = 92, FairyWidth = 130, FairyHeight = 180, Near = -60, Shaking = 0.9f;

    [Stored] public TreetopView m_View = null!;
    [Stored] public Camera m_Eye = null!;
    [Stored] public List<Node> m_Branches = [], m_Spots = [];
    [Stored] public Node m_OnFairy = null!;
    float[] still = [];                                          // until when each branch shakes
    VoiceoverResource? said;

    public static void Make(TreetopView view, Camera eye, Node signs, List<Node> branches)
    {
        var it = signs.Add<TreetopTaps>();
        it.m_View = view;
        it.m_Eye = eye;
        it.m_Branches = [.. branches];
        for (int i = 0; i < branches.Count; i++)
        {
            it.m_Spots.Add(Spot(signs, "Spot" + i, Face, Face, TouchPriority.Interface3));
            it.m_Spots[i].Add<MeshRenderer>();                       // keys pass by what shows nothing, as the fairy's: she flies out from under a frame
        }
        it.m_OnFairy = Spot(signs, "OnFairy", FairyWidth, FairyHeight, TouchPriority.Interface2);
    }

    static Node Spot(Node parent, string name, float width, float height, TouchPriority priority)
    {
        var node = new Node(name, parent);
        node.Add<BoxCollider>().Size = V(width, height, 1);
        var button = node.Add<UIButton>();
        button._touchPriority = priority;
        button.MuteSFX = true;
        node.Add<Grip>();
        return node;
    }

    protected override void OnFirstFrame()
    {
        still = new float[m_Spots.Count];
        for (int i = 0; i < m_Spots.Count; i++)
        {
            int number = i;
            m_Spots[i].Get<UIButton>()!.ButtonFiredResponse += () => Greet(number);
        }
        m_OnFairy.Get<UIButton>()!.ButtonFiredResponse += m_View.OnMainMenuButtonFired;
    }

    void Greet(int number)
    {
        if (Time.Now >= still[number])
        {
            still[number] = Time.Now + Shaking;                     // a second punch would begin from a crooked place
            Tween.Punch(m_Branches[number], V(0, 0.24f, 0), Shaking, scale: false, swings: 5);
            Tween.Punch(m_Branches[number].Child("Face")!, new(0.3f), Shaking, scale: true, swings: 5);
        }
        var name = VoiceoverEventHandler.GetVoiceoverResource("CHARACTER_NAME_" + VoiceoverResourcesData.NameOf(Herd.All[number].Id));
        if (said != null && said != name) VoiceoverManager.Instance.Stop(said);              // small hands are quicker than ten names
        VoiceoverEventHandler.PlayVO(said = name, null, null);
    }

    /// <summary>The tree is filmed by another eye than the signs.</summary>
    protected override void OnLateFrame()
    {
        if (CameraManager.Instance.GUICamera is not { } signs) return;
        for (int i = 0; i < m_Spots.Count; i++)
        {
            var seen = m_Eye.ToScreen(m_Branches[i].Child("Face")!.Position);
            m_Spots[i].Position = signs.FromScreen(seen with { Z = 0 }) with { Z = Near };
        }
        if (m_View.m_FairyGuide is TreetopFairyGuideBehaviour fairy) m_OnFairy.Position = fairy.CurrentFairyPosition with { Z = Near };
    }
}
