using Engine.Canvases;
using Vorel.Advertising.Debugging;

namespace Velmora.Stage;

/// <summary>Lists what the networks of advertisements say, over the running game: the script command `go AdvertisementConsole`.</summary>
sealed class ConsoleScene : StageModule
{
    const int Wide = 960, High = 560;

    public override void Register(Catalogue catalogue) => catalogue.Scene("AdvertisementConsole", () =>
    {
        AdvertisementConsole.m_DrawConsole = true;
        var root = new Node("AdvertisementConsole") { LocalPosition = V(0, 0, -90) };
        var sheet = Page.Sheet(root)._canvas!.Node;
        var ground = Page.Picture(sheet, "Ground", "Round", 0, 0, Wide, High, 0x000000, takesTaps: true);
        ground.Color = ground.Color with { A = 0.7f };

        var console = ground.Node.Add<AdvertisementConsole>();
        string[] levels = ["All", .. Enum.GetNames<AdvertisementConsole.eLevel>()];
        for (int i = 0; i < levels.Length; i++)
        {
            var toggle = Page.ToggleButton(ground.Node, levels[i], levels[i], -390 + i * 156, 226, 148);
            toggle._textColors = Styles.Block(Brush.Letters, Brush.Letters, 0xFFFFFF, 0xFFFFFF);
            console.m_Toggles.Add(toggle);
        }
        console.m_ClearButton = Page.Button(ground.Node, "Clear", "Clear", 390, 226, 148, isStrong: true);
        console.m_ConsoleScrollRect = Page.Scroller(ground.Node, "Lines", 0, -50, Wide - 60, High - 140, spacing: 2);
        console.m_GridParent = console.m_ConsoleScrollRect.Content!;
        console.m_GridParent.Get<Row>()!.Fills = true;
        console.m_GridTemplate = Page.Words(ground.Node, "Line", "", 0, 0, Wide - 60, 30, 13, isBold: false, anchor: Anchor.Left);
        Page.Finish(root);
    });
}
