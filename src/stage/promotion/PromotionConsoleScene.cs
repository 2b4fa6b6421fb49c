using Engine.Canvases;
using Vorel.Advertising.Debugging;

namespace Velmora.Stage;

/// <summary>Lists what the ad networks report, on top of the running game. The script command `go AdvertisementConsole` opens it.</summary>
sealed class PromotionConsoleScene : StageModule
{
    const int Width = 960, Height = 560;

    public override void Register(AssetRegistry registry) => registry.AddScene("AdvertisementConsole", () =>
    {
        AdvertisementConsole.m_DrawConsole = true;
        var root = new Node("AdvertisementConsole") { LocalPosition = V(0, 0, -90) };
        var canvas = CanvasUi.AddCanvas(root)._canvas!.Node;
        var ground = CanvasUi.Image(canvas, "Ground", "Round", 0, 0, Width, Height, 0x000000, takesTaps: true);
        ground.Color = ground.Color with { A = 0.7f };

        var console = ground.Node.Add<AdvertisementConsole>();
        string[] levels = ["All", .. Enum.GetNames<AdvertisementConsole.eLevel>()];
        for (int i = 0; i < levels.Length; i++)
        {
            var toggle = CanvasUi.ToggleButton(ground.Node, levels[i], levels[i], -390 + i * 156, 226, 148);
            toggle._textColors = Styles.MakeColors(Paints.TextColor, Paints.TextColor, 0xFFFFFF, 0xFFFFFF);
            console.m_Toggles.Add(toggle);
        }
        console.m_ClearButton = CanvasUi.Button(ground.Node, "Clear", "Clear", 390, 226, 148, isStrong: true);
        console.m_ConsoleScrollRect = CanvasUi.ScrollView(ground.Node, "Lines", 0, -50, Width - 60, Height - 140, spacing: 2);
        console.m_GridParent = console.m_ConsoleScrollRect.Content!;
        console.m_GridParent.Get<StackLayout>()!.Stretches = true;
        console.m_GridTemplate = CanvasUi.Label(ground.Node, "Line", "", 0, 0, Width - 60, 30, 13, isBold: false, alignment: Alignment.Left);
        CanvasUi.Finish(root);
    });
}
