using Engine.Canvases;
using Vorel.Extensions;
using Vorel.UI.Components;

namespace Velmora.Stage;

/// <summary>For developers: a land first, then the pieces of road to ride in it: `velmora --view SEGMENT_SELECTION`.</summary>
sealed class SegmentChoice : StageModule
{
    const int Rows = 6;
    const float RowHeight = 74, Below = -900;

    public override void Register(Catalogue c) => c.Scene("SegmentSelection", () =>
    {
        var root = Prompt.Screen("SegmentSelection", 0xCFE6F2);
        var view = root.Add<SegmentSelectionView>();

        view.m_BiomePanel = Panel(root, "Biomes", "Which land?");
        foreach (var land in eBiomeId.ALL)
        {
            var button = Flat(view.m_BiomePanel.Node, land, land.Value.EnumToAssetName(), 0, 190 - 100 * view.m_Biomes.Count);
            button.ActionKey = land;
            view.m_Biomes.Add(button);
        }

        view.m_SegmentPanel = Panel(root, "Segments", "Which pieces of road, again and again?");
        view.m_SegmentPanel.HiddenPositionDiff = V(0, Below, 0);
        view.m_SegmentPanel.ShouldHideOnStart = true;
        var panel = view.m_SegmentPanel.Node;
        view.m_AddButton = Flat(panel, "AddButton", "One more", 320, 190);
        view.m_NextButton = Flat(panel, "NextButton", "Ride these", 320, 60);
        view.m_NoSegmentsButton = Flat(panel, "NoSegmentsButton", "Ride them all", 320, -40);

        // a canvas for the lists alone, without the shield that would keep taps from the buttons
        var sheet = view.m_RootAnchor = Page.Sheet(root)._canvas!.Node;
        sheet.Child("TouchBlocker")!.Active = false;
        for (int i = 0; i < Rows; i++) view.m_SegmentAnchors.Add(Page.Box(sheet, $"Place{i + 1}", -130, 190 - RowHeight * i, 560, 64));
        view.m_Template = Row(root, view);
        Ui.Finish(root);
    });

    static UIPanel Panel(Node root, string name, string title)
    {
        var panel = Ui.Sliding<UIPanel>(new(name, root), V(0, -Below, 0), 0.3f, isHidden: false);
        Ui.Label(panel.Node, "Title", title, 0, 310, 800, 50, 26, Styles.Plum);
        return panel;
    }

    static UIButton Flat(Node parent, string name, string text, float x, float y)
    {
        var button = Ui.Button(parent, name, "Flat", x, y, atlas: InterfaceAtlas.Sheets);
        Ui.Label(button.Node, "Label", text, 0, 0, 220, 50, 19);
        return button;
    }

    static Node Row(Node root, SegmentSelectionView view)
    {
        var row = Page.Box(root, "Row", 0, 0, 560, 64);
        row.Active = false;
        var away = row.Add<RowRemover>();
        away.m_View = view;
        away.m_Button = Page.Button(row, "Remove", "-", 245, 0, 60, 60, isStrong: true);
        var choice = Page.DropDown(row, "Choice", -40, 0, 480, "");

        // there are more pieces than a window is high
        var list = choice.List!;
        choice.Item!.Node.Active = false;
        list.Get<Fit>()!.Enabled = false;
        list.Get<Row>()!.Enabled = false;
        list.Rect!.SizeDelta = new(480, 330);
        var scroll = Page.Scroller(list, "Scroller", 0, 0, 460, 310, 4);
        choice.Item = Page.Button(scroll.Content!, "Piece", "", width: 450, height: 56, isStrong: true);
        return row;
    }
}

/// <summary>Takes a row out of the list.</summary>
sealed class RowRemover : Component
{
    [Stored] public SegmentSelectionView m_View = null!;
    [Stored] public Button m_Button = null!;

    protected override void OnFirstFrame() => m_Button.Clicked.Add(() =>
    {
        Node.Active = false;
        m_View.OnClick();
    });
}
