using Cell = Velmora.SegmentLaneCell.eType;

namespace Velmora.Stage;

/// <summary>What lies on the road: the makers of all items, and the sequence of segments that calls them.</summary>
sealed class RideTrack
{
    const float BehindTheRider = 12;
    const int RunIn = 14;                                   // rows of empty road at the start of a world

    public readonly SegmentSequencerContext Sequencer;
    public readonly InGameTrophyController Trophies;
    public readonly IntroFTUXSequencerState Intro;
    readonly Node root;

    public RideTrack(Node scene, RideRider rider)
    {
        root = new Node("Track", scene);

        var obstacles = Maker<ObstacleGenerator>();
        var bushes = Maker<NonLethalObstacleGenerator>();
        bushes.m_DespawnDistance = BehindTheRider;
        bushes.m_ObstacleRendererCollection = bushes.Node.Add<WeatherRendererCollection>();
        var petals = Maker<PetalGenerator>();
        petals.m_PetalTypeToPath.Add(Cell.PETAL_INDIVIDUAL, ["PETAL_INDIVIDUAL"]);
        petals.m_PetalTypeToPath.Add(Cell.PETAL_GROUP, ["PETAL_GROUP"]);
        petals.m_PetalTypeToPath.Add(Cell.PETAL_SUPER, ["PETAL_SUPER"]);
        var embers = Maker<EmberGenerator>();
        var hearts = Maker<HeartGenerator>();
        var coins = Maker<PowerupItemGenerator>();
        var portals = Maker<PortalGenerator>();
        var titles = Maker<SegmentTitleItemGenerator>();
        (rider.Context.m_ObstacleGenerator, rider.Context.m_PetalGenerator) = (obstacles, petals);
        (rider.Context.m_EmberGenerator, rider.Context.m_HeartGenerator) = (embers, hearts);

        Sequencer = root.Add<SegmentSequencerContext>();
        Add<BufferSequencerState>(eSegmentSequencerStateId.BUFFER_STATE).m_BufferLength = RunIn;
        Fill(Intro = Add<IntroFTUXSequencerState>(eSegmentSequencerStateId.INTRO_FTUX_STATE));
        Fill(Add<BiomeSequencerState>(eSegmentSequencerStateId.BIOME_STATE));
        Fill(Add<LoopingSequencerState>(eSegmentSequencerStateId.LOOPING_STATE));
        Add<PortalSequencerState>(eSegmentSequencerStateId.PORTAL_STATE).m_PortalGenerator = portals;

        Trophies = root.Add<InGameTrophyController>();
        Trophies.m_PathItemGenerators = [obstacles, bushes, petals, embers, hearts, coins, portals, titles];

        T Add<T>(eSegmentSequencerStateId id) where T : SequencerState, new()
        {
            var it = Sequencer.Step<T>(id);
            it.m_SegmentTitleGenerator = titles;
            return it;
        }

        void Fill(PathItemGeneratorSequencerState it)
        {
            (it.m_ObstacleGenerator, it.m_NonLethalObstacleGenerator, it.m_PetalGenerator) = (obstacles, bushes, petals);
            (it.m_EmberGenerator, it.m_HeartGenerator, it.m_PowerupItemGenerator) = (embers, hearts, coins);
        }
    }

    T Maker<T>() where T : PathItemGenerator, new()
    {
        var it = new Node(typeof(T).Name, root).Add<T>();
        it.m_ItemAnchor = new Node("Items", it.Node);                     // of its own: wings lift the gifts, not the obstacles
        return it;
    }
}
