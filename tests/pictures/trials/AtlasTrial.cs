using Engine;
using Velmora.Stage;
using Vorel.Sprites;
using Vorel.Sprites.Animations;

namespace Velmora.Tests.Pictures;

/// <summary>The sprites of an atlas: arrow keys switch, tint and fade the large one, and five small ones are animated.</summary>
sealed class AtlasTrial : StageModule
{
    const string Clips = "Prefabs/Trials/AtlasClips";

    public override void Register(AssetRegistry registry)
    {
        registry.AddTemplate(Clips, () =>
        {
            var atlas = Resources.Load<VorelSpriteAtlasData>(InterfaceAtlas.Buttons)!;
            var data = new Node("AtlasClips").Add<VorelSpriteAnimationData>();
            foreach (var mode in Enum.GetValues<VorelSpriteAnimationWrapMode>())
            {
                VorelSpriteAnimationClip clip = new() { ClipName = mode.ToString(), FPS = 3, CurrentWrapMode = mode };
                foreach (string frame in (string[])["Food", "Heart", "Decorate", "Brush", "Armour"])
                    clip.ClipFrames.Add(new(atlas, atlas.Sprites.IndexOf(frame)) { TriggerEvent = frame == "Decorate", EventInfo = frame });
                data.AnimationClips.Add(clip);
            }
            return data.Node;
        });
        registry.AddScene("AtlasTrial", () =>
        {
            var root = Prompt.Screen("AtlasTrial", 0xCFE6F2);
            Ui.Sprite(root, "Large", "Home", 0, 90).Node.LocalScale = new(3);
            Ui.Label(root, "Name", "", 0, -90, 700, 50, 26);
            Ui.Label(root, "Events", "", 0, 330, 900, 40, 18);
            string[] modes = Enum.GetNames<VorelSpriteAnimationWrapMode>();
            for (int i = 0; i < modes.Length; i++)
            {
                float x = (i - 2) * 180;
                var node = new Node(modes[i], root) { LocalPosition = new(x, -220, 0) };
                var sprite = node.Add<VorelAnimatedSprite>();
                sprite._atlasData = Resources.Load<VorelSpriteAtlasData>(InterfaceAtlas.Buttons);
                sprite._animationData = Resources.Load<VorelSpriteAnimationData>(Clips);
                sprite._clipId = i;
                sprite._playAutomaticallyOnStart = true;
                Ui.Label(root, modes[i] + "Name", modes[i], x, -300, 170, 30, 16);
            }
            root.Add<AtlasTrialView>();
            Ui.Finish(root);
        });
    }
}

sealed class AtlasTrialView : Component
{
    static readonly Color[] tints = [new(1, 1, 1), new(1, 0.6f, 0.6f), new(0.6f, 1, 0.7f), new(0.6f, 0.7f, 1)];

    VorelSprite large = null!;
    WorldText label = null!;
    int tint;

    protected override void OnCreated() => Trial.Begin();

    protected override void OnFirstFrame()
    {
        large = Node.FindChild("Large")!.Get<VorelSprite>()!;
        label = Node.FindChild("Name")!.Get<WorldText>()!;
        var events = Node.FindChild("Events")!.Get<WorldText>()!;
        foreach (var sprite in Node.FindAll<VorelAnimatedSprite>())
        {
            sprite.AnimationEvent += (it, clip, frame, _) => events.Text = $"{clip.ClipName}: {frame.EventInfo}";
            sprite.AnimationComplete += (it, _) => events.Text = $"{it.Node.Name} is complete";
        }
        UpdateLabel();
    }

    /// <summary>Left and right switch, up tints, down fades.</summary>
    protected override void OnFrame()
    {
        int count = large.AtlasData!.SpriteCount, step = Input.JustPressed(Keys.Right) ? 1 : Input.JustPressed(Keys.Left) ? count - 1 : 0;
        if (step > 0) large.SpriteId = (large.SpriteId + step) % count;
        if (Input.JustPressed(Keys.Up)) large.Color = tints[tint = (tint + 1) % tints.Length] with { A = large.Alpha };
        if (Input.JustPressed(Keys.Down)) large.Alpha = large.Alpha > 0.3f ? large.Alpha - 0.25f : 1;
        if (step > 0 || Input.JustPressed(Keys.Up) || Input.JustPressed(Keys.Down)) UpdateLabel();
    }

    void UpdateLabel() => label.Text = $"{large.CurrentSprite}, {MathF.Round(large.Alpha * 100)} %";
}
