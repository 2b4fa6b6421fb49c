using System.Numerics;
using Engine;
using Vorel.Animations.Interpolation;
using Vorel.Pausing;
using Vorel.Sprites;
using Vorel.Sprites.Animations;

namespace Velmora.Tests.Framework.Content;

public class SpriteTests
{
    /// An atlas "Six" in three sizes with sprites named 0 to 5. "Other" is in another texture.
    sealed class Atlases : StageModule
    {
        public override void Register(AssetRegistry registry)
        {
            registry.AddScene("Initialization", () => { });
            foreach (string name in (string[])["Six", "Other"])
            {
                float[] scales = name == "Six" ? [2, 1, 0.5f] : [1];
                foreach (float scale in scales)
                    if (scale != 2) registry.AddAsset($"{name}{scale}", () => new Material(Shader.Find("sprite")!));
                registry.AddTemplate(name, () => Make(name, scales));
            }
        }

        static Node Make(string name, float[] scales)
        {
            var node = new Node(name);
            var data = node.Add<VorelSpriteAtlasData>();
            data.Sprites = ["0", "1", "2", "3", "4", "5"];
            foreach (float scale in scales)
            {
                AtlasDataResolution size = new(scale);
                for (int i = 0; i < 6; i++)
                    size.SpriteDataList.Add($"{i}", new() { Name = $"{i}", Material = $"{name}{scale}",
                        Vertices = [default, new(i, 0, 0), new(0, scale, 0), new(i, scale, 0)], Uvs = new Vector2[4] });
                size.SpriteDataList.BeforeStore();
                data.Resolutions.Add(size);
            }
            return node;
        }
    }

    static Headless Start() => Headless.Start(options => options.Stage = [new Atlases()]);
    static VorelSpriteAtlasData Atlas(string name) => Resources.Load<VorelSpriteAtlasData>(name)!;

    static T Sprite<T>(string name = "1") where T : VorelSprite, new()
    {
        var sprite = new Node("Sprite").Add<T>();
        sprite.SwitchCollectionAndSprite(Atlas("Six"), name);
        return sprite;
    }

    [Theory]
    [InlineData(264, 1)]                                            // 2 would fit, but its material is missing
    [InlineData(200, 1)]
    [InlineData(96, 0.5f)]
    public void The_screen_density_selects_the_resolution(float dpi, float scale)
    {
        using var game = Start();
        Host.Dpi = dpi;
        var sprite = Sprite<VorelSprite>();
        Assert.Equal(scale, sprite.Resolution!.Scale);
        Assert.Equal(Resources.Load<Material>($"Six{scale}"), sprite.MeshRenderer.SharedMaterial);
        Host.Dpi = 96;
    }

    [Fact]
    public void Sprites_change_by_name_or_index_and_keep_their_tint()
    {
        using var game = Start();
        var sprite = Sprite<VorelSprite>("3");
        sprite.Color = new(1, 0, 0, 1);
        sprite.Alpha = 0.5f;
        Assert.Equal((3, 3f), (sprite.SpriteId, sprite.SpriteMesh!.Positions[1].X));
        sprite.SpriteId = 9;
        Assert.Equal("3", sprite.CurrentSprite);
        sprite.SwitchSprite("no such picture");
        Assert.Equal("0", sprite.CurrentSprite);
        Assert.All(sprite.SpriteMesh.Colors!, color => Assert.Equal(new Color32(255, 0, 0, 128), color));

        sprite.SwitchCollection(Atlas("Other"));
        Assert.Equal(Resources.Load<Material>("Six0.5"), sprite.MeshRenderer.SharedMaterial);
        sprite.SpriteId = 2;
        Assert.Equal(Resources.Load<Material>("Other1"), sprite.MeshRenderer.SharedMaterial);

        var copy = EngineObject.Copy(sprite);
        copy.SwitchSprite("5");
        Assert.Equal((2f, 5f), (sprite.SpriteMesh.Positions[1].X, copy.SpriteMesh!.Positions[1].X));
    }

    [Fact]
    public void A_custom_material_is_kept_and_gets_the_texture_of_the_atlas()
    {
        using var game = Start();
        var (sprite, customMaterial) = (Sprite<VorelSprite>(), new Material(Shader.Find("sprite")!));
        var texture = new Texture(2, 2);
        Resources.Load<Material>("Other1")!.Set("_MainTex", texture);
        sprite.MeshRenderer.SharedMaterial = customMaterial;
        sprite.Refresh(true);
        sprite.SwitchCollectionAndSprite(Atlas("Other"), 1);
        Assert.NotEqual(Resources.Load<Material>("Other1"), sprite.MeshRenderer.SharedMaterial);
        Assert.Equal(texture, sprite.MeshRenderer.Material.GetTexture("_MainTex"));
    }

    static VorelAnimatedSprite Animated(VorelSpriteAnimationWrapMode mode, float fps = 60)
    {
        var sprite = Sprite<VorelAnimatedSprite>("5");
        var data = new Node("Clips").Add<VorelSpriteAnimationData>();
        VorelSpriteAnimationClip clip = new() { ClipName = "Clip", FPS = fps, CurrentWrapMode = mode };
        for (int i = 0; i < 4; i++) clip.ClipFrames.Add(new(Atlas("Six"), i) { TriggerEvent = true });
        data.AnimationClips.AddRange([clip, new()]);
        sprite.AnimationData = data;
        return sprite;
    }

    [Theory]
    [InlineData(VorelSpriteAnimationWrapMode.Loop, false, "0 1 2 3 0 1")]
    [InlineData(VorelSpriteAnimationWrapMode.Loop, true, "0 2 1 0 3 2")]
    [InlineData(VorelSpriteAnimationWrapMode.Once, false, "0 1 2 3 3 end")]
    [InlineData(VorelSpriteAnimationWrapMode.Once, true, "0 2 1 0 end")]
    [InlineData(VorelSpriteAnimationWrapMode.Single, false, "0 0 end")]
    public void Clips_play_frame_by_frame(VorelSpriteAnimationWrapMode mode, bool isReversed, string expected)
    {
        using var game = Start();
        var sprite = Animated(mode);
        bool isOver = false;
        sprite.AnimationComplete += (_, _) => isOver = true;
        game.Frame();
        sprite.Play("Clip", isReversed);
        List<string> actual = [sprite.CurrentSprite!];
        while (actual.Count < 6 && !isOver)
        {
            game.Frame();
            actual.Add(sprite.CurrentSprite!);
        }
        Assert.Equal(expected, string.Join(" ", actual) + (isOver ? " end" : ""));
    }

    [Fact]
    public void Clips_end_once_invalid_ones_immediately_and_pause_with_the_game()
    {
        using var game = Start();
        var sprite = Animated(VorelSpriteAnimationWrapMode.PingPongOnce, fps: 30);
        List<int> ended = [];
        sprite.AnimationComplete += (_, clip) => ended.Add(clip);
        foreach (string clip in (string[])["Unknown", ""]) sprite.Play(clip);       // the second clip has no frames
        Assert.Equal([-1, 1], ended);

        sprite.Play(0);
        game.Frame(3);
        string before = sprite.CurrentSprite!;
        PauseManager.Instance.Pause();
        game.Seconds(2);
        Assert.Equal((before, 2), (sprite.CurrentSprite, ended.Count));
        PauseManager.Instance.Resume();
        game.Seconds(2);
        Assert.Equal((3, "0"), (ended.Count, sprite.CurrentSprite));
    }

    [Fact]
    public void A_clip_may_begin_at_the_end_of_another()
    {
        using var game = Start();
        var sprite = Animated(VorelSpriteAnimationWrapMode.Once);
        int ended = 0;
        sprite.AnimationComplete += (it, _) => { if (++ended == 1) it.Play(0); };
        game.Frame();
        sprite.Play(0);
        game.Seconds(1);
        Assert.Equal(2, ended);
        Assert.Empty(game.Errors);
    }

    [Fact]
    public void Animated_values_drive_sprite_alpha_and_visibility()
    {
        using var game = Start();
        var sprite = Sprite<VorelAnimationCurveSprite>("0");
        sprite.IsAnimatingSpriteId = sprite.IsAnimatingAlpha = sprite.IsAnimatingRenderer = true;
        (sprite._animationSpriteId, sprite._alpha, sprite._isRendererEnabled) = (2.6f, 0.25f, 0.4f);
        game.Frame();
        Assert.Equal(("3", 0.25f, false), (sprite.CurrentSprite, sprite.Alpha, sprite.Renderer.Enabled));
        sprite._isRendererEnabled = 0.5f;
        game.Frame();
        Assert.True(sprite.Renderer.Enabled);
    }

    [Theory]
    [InlineData(InterpolationEaseInOutType.Linear, 0, 2, 1, 0.5f)]
    [InlineData(InterpolationEaseInOutType.Quad, 0, 2, 1, 0.5f)]
    [InlineData(InterpolationEaseInOutType.Expo, 0, 2, 1, 0.25f)]
    [InlineData(InterpolationEaseInOutType.Cubique, 0, 2, 1, 0.125f)]
    [InlineData(InterpolationEaseInOutType.QuadEaseOut, 0, 2, 1, 0.75f)]
    [InlineData(InterpolationEaseInOutType.Expo, 0, 2, 3, 1)]
    [InlineData(InterpolationEaseInOutType.Linear, 5, 1, 6, 1)]
    [InlineData(InterpolationEaseInOutType.Linear, 5, 1, 4, 0)]
    [InlineData(InterpolationEaseInOutType.Quad, 0, 0, 0, 0)]
    public void Easing_functions_map_time_to_progress(InterpolationEaseInOutType type, float start, float end, float current, float ratio) =>
        Assert.Equal(ratio, InterpolationAnimation.GetInterpolationRatio(start, end, current, type), 5);

    [Fact]
    public void A_tween_rotates_the_shorter_way_ends_one_frame_late_and_completes_once()
    {
        using var game = Start();
        var node = new Node("Thing") { LocalAngles = new(0, 350, 0) };
        int completedCount = 0;
        var tween = InterpolationAnimation.InterpolateObject(node, new(10, 0, 0), new(0, 10, 0), Vector3.One, 0.5f,
            interpolationCompleteDelegate: _ => completedCount++);
        tween.StartAnimation();
        game.Seconds(0.25f);
        Assert.InRange(node.LocalPosition.X, 4, 6);
        Assert.True(node.LocalAngles.Y is < 2 or > 358);
        game.Seconds(0.3f);
        Assert.Equal((new Vector3(10, 0, 0), 1, 0), (node.LocalPosition, completedCount, node.Children.Length));

        InterpolationAnimation.InterpolateObject(node, node.LocalPosition, node.LocalAngles, Vector3.One, 3,
            interpolationCompleteDelegate: _ => completedCount++).StartAnimation();
        Assert.Equal(1, completedCount);
        game.Frame(2);
        Assert.Equal(2, completedCount);                            // already there: done on the next frame
    }
}
