using Vorel.TouchInput;
using Vorel.VorelNetwork;
using Vorel.VorelNetwork.Hub.Button;

namespace Velmora.Stage;

/// <summary>The button to the other games, next to the settings: small and quiet, like everything meant for adults.</summary>
sealed class HubButtonTemplates : StageModule
{
    const string Folder = "Prefabs/VorelNetworkHubButton/";
    const float X = -352, Y = -318, Z = -12, Size = 60, TouchSize = 84, SlideDistance = 130;

    public override void Register(AssetRegistry registry)
    {
        registry.AddTemplate(Folder + "Icon_Sparkle", () => Make("Icon_Sparkle", (slide, icon) =>
        {
            var sparkle = slide.Add<VorelNetworkHubButtonUISparkle>();
            sparkle.m_Renderer = icon;
            sparkle.m_SparkleParticleSystem = UiEffects.Burst(slide, 0xFFD66B, 0xFFFFF0, 9, 13, 90);
            sparkle.m_SparkleParticleSystem.Duration = 1;           // one burst for each flash
            return sparkle;
        }));
        registry.AddTemplate(Folder + "Blurb_Wave", () => Make("Blurb_Wave", Wave));
    }

    static Material MakeMaterial(string shader, string textureName)
    {
        var material = new Material(Shader.Find(shader)!);
        material.Texture = Resources.LoadRequired<Texture>(HouseNetwork.TexturePath + textureName);
        return material;
    }

    static Node Make(string name, Func<Node, Renderer, VorelNetworkHubButtonUIEffect> effect)
    {
        var root = new Node(name);
        root.Add<HideBehindMoreGames>();
        var node = new Node("Place", root);
        Ui.AnchorTo(node, Edge.Left);
        var slide = new Node("Slide", node) { LocalPosition = V(X, Y, Z) };                   // the configured offset is a percentage of this
        var icon = new Node("Icon", slide) { LocalScale = V(Size, Size, 1) }.Add<MeshRenderer>();
        (icon.Mesh, icon.SharedMaterial) = (Mesh.Quad, MakeMaterial("Vorel Works/Hub Button", "MINT_Ico_256"));
        icon.SharedMaterial.Set("_MaskTex", Resources.LoadRequired<Texture>(HouseNetwork.TexturePath + "button_mask_128"));
        icon.SharedMaterial.Set("_OutlineTex", Resources.LoadRequired<Texture>(HouseNetwork.TexturePath + "button_outline_128"));
        icon.SharedMaterial.Tint = new(1, 1, 1, 0.9f);

        var button = slide.Add<VorelNetworkHubButton>();
        var box = icon.Node.Add<BoxCollider>();
        box.Size = V(TouchSize / Size, TouchSize / Size, 1);
        var buttonUI = icon.Node.Add<VorelNetworkHubButtonUI>();
        buttonUI._touchPriority = TouchPriority.Interface2;
        (buttonUI.ButtonDownSFX, buttonUI.ButtonFireSFX) = (Sounds.Effect("UI_Down"), Sounds.Effect("UI_Fire"));
        icon.Node.Add<ButtonHitArea>();
        (button.m_Button, button.m_ButtonCollider) = (buttonUI, box);

        var panel = button.m_VorelNetworkHubButtonUIPanel = Ui.SlidingPanel<VorelNetworkHubButtonUIPanel>(slide, V(0, -SlideDistance, 0), 0.3f);
        panel.m_VorelNetworkHubButton = button;
        panel.m_CustomSlideAxis = VorelNetworkHubButtonUIPanel.eSlideAxis.VERTICAL;
        button.m_VorelNetworkHubButtonUIEffect = effect(slide, icon);
        Ui.Finish(root);
        return root;
    }

    // A speech bubble beside the icon that nods now and then.
    static VorelNetworkHubButtonUIBlurbWave Wave(Node slide, Renderer icon)
    {
        var hinge = new Node("Hinge", slide) { LocalPosition = V(26, 20, -0.5f) };
        var bubble = new Node("Bubble", hinge) { LocalPosition = V(62, 34, 0), LocalScale = V(128, 72, 1) }.Add<MeshRenderer>();
        (bubble.Mesh, bubble.SharedMaterial) = (Mesh.Quad, MakeMaterial("sprite", "Bubble"));
        var box = icon.Node.Add<BoxCollider>();                     // the bubble is larger than the icon and attracts taps
        (box.Center, box.Size) = (V(88, 54, 0) / Size, V(116, 60, Size) / Size);

        var wave = slide.Add<VorelNetworkHubButtonUIBlurbWave>();
        var clips = wave.m_Animation = slide.Add<AnimationPlayer>();
        clips.IsUnscaled = true;
        clips.Clips =
        [
            Clip("In", 1, false, [(0, 0), (0.4f, 1.12f), (0.55f, 1), (1, 1)], [(0, 0), (0.6f, 8), (0.8f, -8), (1, 0)]),
            Clip("Out", 0.4f, false, [(0, 1), (0.4f, 0)], [(0, 0), (0.4f, 0)]),
            Clip("Still", 1, true, [(0, 1), (1, 1)], [(0, 0), (1, 0)]),
            Clip("ChangeIcons", 1.2f, false, [(0, 1), (0.5f, 1.08f), (1.2f, 1)], [(0, 0), (0.3f, 8), (0.6f, -8), (0.9f, 4), (1.2f, 0)]),
            Clip("Idle_01", 1, true, [(0, 1), (0.5f, 1.03f), (1, 1)], [(0, 0), (1, 0)]),
            Clip("Idle_02", 1, true, [(0, 1), (1, 1)], [(0, 0), (0.25f, 3), (0.75f, -3), (1, 0)]),
        ];
        return wave;
    }

    static AnimationClip Clip(string name, float length, bool loops, (float time, float size)[] sizes, (float time, float angle)[] turns)
    {
        var clip = new AnimationClip(name, length, loops);
        clip.Scale("Hinge", [.. sizes.Select(it => (it.time, V(it.size, it.size, 1)))]);
        clip.Rotate("Hinge", [.. turns.Select(it => (it.time, V(0, 0, it.angle)))]);
        return clip;
    }
}
