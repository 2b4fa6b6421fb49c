using Cell = Velmora.SegmentLaneCell.eType;

namespace Velmora.Stage;

/// <summary>What lies on the road: the generators of all items, and the sequencer of segments that calls them.</summary>
sealed class RideTrack
{
    const float DespawnDistance = 12;
    const int StartBufferLength = 14;                       // rows of empty road at the start of each biome; the first of a ride depends on the horse

    public readonly SegmentSequencerContext Sequencer;
    public readonly InGameTrophyController Trophies;
    public readonly IntroFTUXSequencerState Intro;
    readonly Node root;

    public RideTrack(Node scene, RideRider rider)
    {
        root = new Node("Track", scene);

        var obstacles = AddGenerator<ObstacleGenerator>();
        var bushes = AddGenerator<NonLethalObstacleGenerator>();
        bushes.m_DespawnDistance = DespawnDistance;
        bushes.m_ObstacleRendererCollection = bushes.Node.Add<WeatherRendererCollection>();
        bushes.m_ObstacleRendererCollection.m_UseAdditiveColor = true;
        var petals = AddGenerator<PetalGenerator>();
        petals.m_PetalTypeToPath.Add(Cell.PETAL_INDIVIDUAL, ["PETAL_INDIVIDUAL"]);
        petals.m_PetalTypeToPath.Add(Cell.PETAL_GROUP, ["PETAL_GROUP"]);
        petals.m_PetalTypeToPath.Add(Cell.PETAL_SUPER, ["PETAL_SUPER"]);
        var embers = AddGenerator<EmberGenerator>();
        var hearts = AddGenerator<HeartGenerator>();
        var coins = AddGenerator<PowerupItemGenerator>();
        var portals = AddGenerator<PortalGenerator>();
        var titles = AddGenerator<SegmentTitleItemGenerator>();
        (rider.Context.m_ObstacleGenerator, rider.Context.m_PetalGenerator) = (obstacles, petals);
        (rider.Context.m_EmberGenerator, rider.Context.m_HeartGenerator) = (embers, hearts);

        Sequencer = root.Add<SegmentSequencerContext>();
        Add<BufferSequencerState>(eSegmentSequencerStateId.BUFFER_STATE).m_BufferLength = StartBufferLength;
        SetGenerators(Intro = Add<IntroFTUXSequencerState>(eSegmentSequencerStateId.INTRO_FTUX_STATE));
        SetGenerators(Add<BiomeSequencerState>(eSegmentSequencerStateId.BIOME_STATE));
        SetGenerators(Add<LoopingSequencerState>(eSegmentSequencerStateId.LOOPING_STATE));
        Add<PortalSequencerState>(eSegmentSequencerStateId.PORTAL_STATE).m_PortalGenerator = portals;

        Trophies = root.Add<InGameTrophyController>();
        Trophies.m_PathItemGenerators = [obstacles, bushes, petals, embers, hearts, coins, portals, titles];

        T Add<T>(eSegmentSequencerStateId id) where T : SequencerState, new()
        {
            var it = Sequencer.AddState<T>(id);
            it.m_SegmentTitleGenerator = titles;
            return it;
        }

        void SetGenerators(PathItemGeneratorSequencerState it)
        {
            (it.m_ObstacleGenerator, it.m_NonLethalObstacleGenerator, it.m_PetalGenerator) = (obstacles, bushes, petals);
            (it.m_EmberGenerator, it.m_HeartGenerator, it.m_PowerupItemGenerator) = (embers, hearts, coins);
        }
    }

    T AddGenerator<T>() where T : PathItemGenerator, new()
    {
        var it = new Node(typeof(T).Name, root).Add<T>();
        it.m_ItemAnchor = new Node("Items", it.Node);                     // one per generator: wings lift the pickups, not the obstacles
        return it;
    }
}
