using Engine.Canvases;
using Vorel.Flow;
using Vorel.Patterns.Observer;
using Vorel.UI.Components;

namespace Velmora;

/// <summary>Developer menu that starts a ride through chosen segments of one biome.</summary>
public sealed class SegmentSelectionView : View
{
    public const string PARAM_KEY_CENTERED_CHARACTER = "CenteredCharacter";

    [Stored] public UIPanel m_BiomePanel = null!, m_SegmentPanel = null!;
    [Stored] public List<UIButton> m_Biomes = [];                          // each button's action names its biome
    [Stored] public Node m_Template = null!, m_RootAnchor = null!;
    [Stored] public List<Node> m_SegmentAnchors = [];
    [Stored] public UIButton m_AddButton = null!, m_NextButton = null!, m_NoSegmentsButton = null!;

    eBiomeId m_SelectedBiome = eBiomeId.DESERT;
    eCharacterId m_CurrentCharacter = eCharacterId.LILY;
    readonly List<Segment> m_AvailableSegments = [];
    readonly List<string> m_AvailableSegmentIds = [];

    public override void OnViewLoaded(FlowParameters? parameters)
    {
        base.OnViewLoaded(parameters);
        if (parameters?.GetValueOrDefault(PARAM_KEY_CENTERED_CHARACTER)?.ToString() is { Length: > 0 } horse) m_CurrentCharacter = horse;
        foreach (var button in m_Biomes) button.RegisterObserver(this);
        m_AddButton.ButtonFiredResponse += OnAdd;
        m_NextButton.ButtonFiredResponse += OnStart;
        m_NoSegmentsButton.ButtonFiredResponse += OnStartNoSegments;
        m_BiomePanel.Show();
    }

    public override void OnNotify(ISubject subject, object args)
    {
        base.OnNotify(subject, args);
        if (subject is UIButton { ActionKey: { } biome } button && m_Biomes.Contains(button) && button.IsFired(subject, args)) OnBiomeSelection(biome);
    }

    public void OnBiomeSelection(string biomeId)
    {
        m_BiomePanel.Hide();
        m_SelectedBiome = biomeId;
        List<string> obstacles = [];
        foreach (var kind in new[] { ObstacleData.eType.STATIC, ObstacleData.eType.DYNAMIC, ObstacleData.eType.SIDE_SCROLLING })
            foreach (var obstacle in ObstacleManager.Instance.FilterBiomeObstacles(m_SelectedBiome, kind)) obstacles.Add(obstacle.ObstacleId);
        m_AvailableSegments.AddRange(SegmentManager.Instance.FilterSegmentsContainingObstacles(obstacles));
        m_AvailableSegments.Sort(SortAlphabetically);
        foreach (Segment segment in m_AvailableSegments) m_AvailableSegmentIds.Add(segment.SegmentId);
        CreateDropdown(m_SegmentAnchors[0], true);
        m_SegmentPanel.Show();
    }

    public static int SortAlphabetically(Segment? segmentA, Segment? segmentB) =>
        segmentA is null || segmentB is null ? 0 : string.CompareOrdinal(segmentA.SegmentId, segmentB.SegmentId);

    public void CreateDropdown(Node parent, bool hideRemoveButton)
    {
        Node row = Copy(m_Template);
        row.Active = true;
        SetNewParent(row, parent);
        if (row.Find<DropDown>(true) is { } list)
        {
            list.Options.Clear();
            list.Options.AddRange(m_AvailableSegmentIds);
            list.SelectedIndex = 0;                                        // updates the visible text
        }
        if (hideRemoveButton && row.Find<Button>(true) is { } remove) remove.Node.Active = false;
    }

    public static void SetNewParent(Node child, Node parent)
    {
        child.SetParent(parent, keepWorld: false);
        child.LocalPosition = default;
        if (child.Rect is { } rect) rect.AnchorOffset = default;
    }

    public void OnAdd()
    {
        int count = 0;
        foreach (Node slot in m_SegmentAnchors)
        {
            count++;
            if (slot.Children.Length > 0) continue;
            CreateDropdown(slot, false);
            break;
        }
        if (count == m_SegmentAnchors.Count) m_AddButton.Node.Active = false;
    }

    /// <summary>Removes a row that has hidden itself and moves the rows below it up.</summary>
    public void OnClick()
    {
        for (int i = 0; i < m_SegmentAnchors.Count; i++)
        {
            var rows = m_SegmentAnchors[i].Children;
            if (rows.Length > 0 && rows[0].Active) continue;
            if (rows.Length > 0)
            {
                rows[0].SetParent(null);
                Destroy(rows[0]);
            }
            if (!MoveItemUp(i)) break;
        }
        m_AddButton.Node.Active = true;
    }

    bool MoveItemUp(int current)
    {
        if (current + 1 >= m_SegmentAnchors.Count || m_SegmentAnchors[current + 1].Children.Length == 0) return false;
        SetNewParent(m_SegmentAnchors[current + 1].Children[0], m_SegmentAnchors[current]);
        return true;
    }

    public void OnStart()
    {
        RideDefinition ride = CreateRide();
        ride.LoopingSegments = [];
        foreach (DropDown list in m_RootAnchor.FindAll<DropDown>())
            if (list.SelectedIndex >= 0 && list.SelectedIndex < list.Options.Count
                && m_AvailableSegments.Find(it => it.SegmentId == list.Options[list.SelectedIndex]) is { } segment)
                ride.LoopingSegments.Add(segment);
        Play(ride);
    }

    public void OnStartNoSegments() => Play(CreateRide());

    RideDefinition CreateRide() => RideDefinition.CreateRide(m_CurrentCharacter, new(m_CurrentCharacter), [m_SelectedBiome],
        showPayoff: false, showIntroBiome: false, getAchievement: false, setFtux: false);
    static void Play(RideDefinition ride) => FlowManager.Instance.TriggerAction("PLAY", new() { [GameSceneView.PARAM_KEY_RIDE_DEFINITION] = ride });
}
