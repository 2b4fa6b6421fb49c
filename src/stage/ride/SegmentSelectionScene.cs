using Engine.Canvases;
using Vorel.Extensions;
using Vorel.UI.Components;

namespace Velmora.Stage;

/// <summary>For developers: choose a biome, then the road segments to ride in it. Opened with `./play --view SEGMENT_SELECTION`.</summary>
sealed class SegmentSelectionScene : StageModule
{
    const int MaxRows = 6;
    const float RowHeight = 74, SlideDistance = -900;

    public override void Register(AssetRegistry registry) => registry.AddScene("SegmentSelection", () =>
    {
        var root = Prompt.Screen("SegmentSelection", 0xCFE6F2);
        var view = root.Add<SegmentSelectionView>();

        view.m_BiomePanel = Panel(root, "Biomes", "Which land?");
        foreach (var biome in eBiomeId.ALL)
        {
            var button = FlatButton(view.m_BiomePanel.Node, biome, biome.Value.EnumToAssetName(), 0, 190 - 100 * view.m_Biomes.Count);
            button.ActionKey = biome;
            view.m_Biomes.Add(button);
        }

        view.m_SegmentPanel = Panel(root, "Segments", "Which pieces of road, again and again?");
        view.m_SegmentPanel.HiddenPositionDiff = V(0, SlideDistance, 0);
        view.m_SegmentPanel.ShouldHideOnStart = true;
        var panel = view.m_SegmentPanel.Node;
        view.m_AddButton = FlatButton(panel, "AddButton", "One more", 320, 190);
        view.m_NextButton = FlatButton(panel, "NextButton", "Ride these", 320, 60);
        view.m_NoSegmentsButton = FlatButton(panel, "NoSegmentsButton", "Ride them all", 320, -40);

        // a canvas for the lists only, without the touch blocker that would keep taps from the buttons
        var canvas = view.m_RootAnchor = CanvasUi.AddCanvas(root)._canvas!.Node;
        canvas.FindChild("TouchBlocker")!.Active = false;
        for (int i = 0; i < MaxRows; i++) view.m_SegmentAnchors.Add(CanvasUi.Box(canvas, $"Place{i + 1}", -130, 190 - RowHeight * i, 560, 64));
        view.m_Template = Row(root, view);
        Ui.Finish(root);
    });

    static UIPanel Panel(Node root, string name, string title)
    {
        var panel = Ui.SlidingPanel<UIPanel>(new(name, root), V(0, -SlideDistance, 0), 0.3f, isHidden: false);
        Ui.Label(panel.Node, "Title", title, 0, 310, 800, 50, 26, Styles.Plum);
        return panel;
    }

    static UIButton FlatButton(Node parent, string name, string text, float x, float y)
    {
        var button = Ui.Button(parent, name, "Flat", x, y, atlas: InterfaceAtlas.Backgrounds);
        Ui.Label(button.Node, "Label", text, 0, 0, 220, 50, 19);
        return button;
    }

    static Node Row(Node root, SegmentSelectionView view)
    {
        var row = CanvasUi.Box(root, "Row", 0, 0, 560, 64);
        row.Active = false;
        var remover = row.Add<RowRemover>();
        remover.View = view;
        remover.Button = CanvasUi.Button(row, "Remove", "-", 245, 0, 60, 60, isStrong: true);
        var dropDown = CanvasUi.DropDown(row, "Choice", -40, 0, 480, "");

        // scrolls, because there are more segments than fit the window
        var list = dropDown.List!;
        dropDown.Item!.Node.Active = false;
        list.Get<AutoSize>()!.Enabled = false;
        list.Get<StackLayout>()!.Enabled = false;
        list.Rect!.ExtraSize = new(480, 330);
        var scroll = CanvasUi.ScrollView(list, "Scroller", 0, 0, 460, 310, 4);
        dropDown.Item = CanvasUi.Button(scroll.Content!, "Piece", "", width: 450, height: 56, isStrong: true);
        return row;
    }
}

sealed class RowRemover : Component
{
    [Stored] public SegmentSelectionView View = null!;
    [Stored] public Button Button = null!;

    protected override void OnFirstFrame() => Button.Clicked.Add(() =>
    {
        Node.Active = false;
        View.OnClick();
    });
}
