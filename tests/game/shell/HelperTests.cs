using System.Numerics;
using Engine;
using Vorel.Curves;

namespace Velmora.Tests.Game;

public sealed class HelperTests : StageModule, IDisposable
{
    readonly Headless game;
    public HelperTests() => game = Headless.Start(options => options.Stage = [this]);
    public void Dispose() => game.Dispose();

    public override void Register(Catalogue catalogue)
    {
        catalogue.Scene("Initialization", () => { });
        catalogue.Template("Prefabs/Overlays/DimBackground", () =>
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
    public void Times_are_short(float seconds, bool isDouble, bool hasSeconds, string text) =>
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
    public void Screens_have_one_of_three_shapes(int width, int height, TransformToRatio.eScreenRatio shape) =>
        Assert.Equal(shape, TransformToRatio.GetClosestScreenRatio(width, height));

    [Fact]
    public void An_overlay_fades_lets_things_before_it_and_gives_them_back()
    {
        var item = new Node("Item") { Position = new(0, 0, 3) };
        int told = 0;
        var overlay = OverlayController.GetOverlay("test");
        overlay.Show([item], OverlayController.eType.DIM_BACKGROUND, 10, onFadedIn: () => told++);
        Assert.Equal(8, item.Position.Z);
        game.Seconds(0.25f);
        Assert.InRange(overlay.Node.Find<Renderer>()!.Material.Color("_Color").A, 0.4f, 0.6f);
        game.Seconds(0.3f);
        Assert.Equal(1, told);
        Assert.Same(overlay, OverlayController.GetOverlay("test"));

        overlay.Hide(onFadedOut: () => told++);
        game.Seconds(1.1f);
        Assert.Equal((2, 3, true), (told, item.Position.Z, OverlayController.IsOverlayNull("test")));
        Assert.Null(Node.Named("OverlayController_test"));

        OverlayController.GetOverlay("never shown").Hide(onFadedOut: () => told++);
        Assert.Equal(3, told);
    }

    [Fact]
    public void A_blur_that_cannot_be_drawn_keeps_nobody_waiting()
    {
        var blur = new Node("Eye").Add<BlurEffect>();
        int told = 0;
        blur.m_BlurComplete = () => told++;
        blur.m_UnBlurComplete = () => told++;
        blur.Blur(1);
        blur.UnBlur(1);
        Assert.Equal(2, told);
    }
}
