using System.Numerics;
using Engine;
using Vorel.Curves;

namespace Velmora.Tests.Game;

public sealed class HelperTests : StageModule, IDisposable
{
    readonly Headless game;
    public HelperTests() => game = Headless.Start(options => options.Stage = [this]);
    public void Dispose() => game.Dispose();

    public override void Register(AssetRegistry registry)
    {
        registry.AddScene("Initialization", () => { });
        registry.AddTemplate("Prefabs/Overlays/DimBackground", () =>
        {
            var node = new Node("Dim");
            node.Add<MeshRenderer>().SharedMaterial = new(Shader.Find("sprite")!);
            return node;
        });
    }

    [Theory]
    [InlineData(86400, true, true, "1 d")]
    [InlineData(3909, false, true, "1:05:09")]
    [InlineData(3600, false, false, "1:00")]
    [InlineData(3599.9f, true, true, "59:59")]
    [InlineData(65, false, false, "1:05")]
    [InlineData(65, true, true, "01:05")]
    public void Times_are_formatted_briefly(float seconds, bool isDouble, bool hasSeconds, string text) =>
        Assert.Equal(text, GenericFunctions.GetFormattedTime(seconds, isDouble, hasSeconds));

    [Fact]
    public void An_arc_rises_from_its_first_point()
    {
        var path = new Node("Path").Add<BezierPath>();
        path.Points = [.. new Vector3[7]];
        GenericFunctions.GenerateFourPointBezier(path, [default, new(3, 0, 0)], 3, Space.Self);
        Assert.Equal([default, new(1, 2, 0), new(2, 2, 0), new(3, 0, 0)], path.Points);
    }

    [Theory]
    [InlineData(2000, 1000, TransformToRatio.eScreenRatio.iPhone_16_9)]
    [InlineData(1500, 1000, TransformToRatio.eScreenRatio.iPhone_3_2)]
    [InlineData(1250, 1000, TransformToRatio.eScreenRatio.iPad_4_3)]
    public void Screens_have_one_of_three_aspect_ratios(int width, int height, TransformToRatio.eScreenRatio shape) =>
        Assert.Equal(shape, TransformToRatio.GetClosestScreenRatio(width, height));

    [Fact]
    public void An_overlay_can_bring_objects_to_the_front_and_returns_them()
    {
        var item = new Node("Item") { Position = new(0, 0, 3) };
        int callbackCount = 0;
        var overlay = OverlayController.GetOverlay("test");
        overlay.Show([item], OverlayController.eType.DIM_BACKGROUND, 10, onFadedIn: () => callbackCount++);
        Assert.Equal(8, item.Position.Z);
        game.Seconds(0.25f);
        Assert.InRange(overlay.Node.Find<Renderer>()!.Material.GetColor("_Color").A, 0.4f, 0.6f);
        game.Seconds(0.3f);
        Assert.Equal(1, callbackCount);
        Assert.Same(overlay, OverlayController.GetOverlay("test"));

        overlay.Hide(onFadedOut: () => callbackCount++);
        game.Seconds(1.1f);
        Assert.Equal((2, 3, true), (callbackCount, item.Position.Z, OverlayController.IsOverlayNull("test")));
        Assert.Null(Node.FindByName("OverlayController_test"));

        OverlayController.GetOverlay("never shown").Hide(onFadedOut: () => callbackCount++);
        Assert.Equal(3, callbackCount);
    }

    [Fact]
    public void An_overlay_requested_while_another_closes_is_a_new_one()
    {
        var first = OverlayController.GetOverlay("test");
        OverlayController? next = null;
        first.Show(OverlayController.eType.DIM_BACKGROUND);
        first.Hide(onFadedOut: () => (next = OverlayController.GetOverlay("test")).Show(OverlayController.eType.DIM_BACKGROUND), fadeOutTime: 0.1f);
        game.Seconds(1);
        Assert.NotSame(first, next);
        Assert.True(next!.Exists);
    }

    [Fact]
    public void Every_screenshot_request_gets_its_own_texture()
    {
        var hidden = new Node("Hidden");
        var camera = new Node("Eye").Add<CameraScreenshot>();
        camera.m_HiddenObjects = [hidden];
        List<Texture?> taken = [];
        camera.TakeScreenshot(taken.Add);
        camera.TakeScreenshot(taken.Add);
        Assert.False(hidden.Active);
        game.Frame(3);
        Assert.Equal(2, taken.Distinct().Count());
        Assert.DoesNotContain(null, taken);
        Assert.True(hidden.Active);
    }

    /// Before the start, beyond the target, and with no distance between them.
    [Theory]
    [InlineData(InterpolateValue.EaseType.QuadIn, 5, 10, 4, 0)]
    [InlineData(InterpolateValue.EaseType.Linear, 0, 10, -1, 0)]
    [InlineData(InterpolateValue.EaseType.Linear, 0, 10, 5, 0.5f)]
    [InlineData(InterpolateValue.EaseType.Linear, 0, 10, 20, 1)]
    [InlineData(InterpolateValue.EaseType.Linear, 3, 3, 3, 0)]
    public void An_animated_value_stays_between_start_and_target(InterpolateValue.EaseType type, float start, float target, float value, float ratio)
    {
        var it = new InterpolateValue();
        it.StartDurationInterpolation(start, target, 10, type);
        it.SetCurrentInterpolationValue(value);
        Assert.Equal(ratio, it.CurrentRatio, 0.001f);
        Assert.True(it.IsInterpolating);
    }

    [Fact]
    public void A_blur_without_a_renderer_still_completes()
    {
        var blur = new Node("Eye").Add<BlurEffect>();
        int callbackCount = 0;
        blur.m_BlurComplete = () => callbackCount++;
        blur.m_UnBlurComplete = () => callbackCount++;
        blur.Blur(1);
        blur.UnBlur(1);
        Assert.Equal(2, callbackCount);
    }
}
