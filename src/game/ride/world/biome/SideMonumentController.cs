namespace Velmora;

public partial class Biome
{
    /// <summary>The monuments on one side of the road. They appear far ahead and grow to full size.</summary>
    [Record]
    public sealed class SideMonumentController
    {
        public const float SCALE_SPEED = 0.2f;
        public const int RECENTLY_USED_COUNT = 2;
        const float MinRoadDistance = 60;

        [Stored] public List<Node> m_Monuments = [];

        /// <summary>Distance from the road; 0 = at the edge of the terrain, where slopes beside the road would hide them.</summary>
        [Stored] public float m_RoadDistance;

        readonly Queue<Node> m_RecentlyUsed = [];
        Node? m_SpawnAnchor;
        readonly List<Node> m_CurrentObjects = [];

        public int MonumentCount { get; set; }
        internal IReadOnlyList<Node> Growing => m_CurrentObjects;

        public void Initialize(Node? spawnAnchor)
        {
            m_SpawnAnchor = spawnAnchor;
            MonumentCount = m_Monuments.Count;
        }

        public void SpawnMonument()
        {
            if (m_SpawnAnchor == null) return;
            Vector3 position = m_SpawnAnchor.Position, road = FrameUpdateVariables.PathPoints[^1];
            float offset = position.X - road.X;
            if (m_RoadDistance > 0) position = road with { X = road.X + MathF.CopySign(m_RoadDistance, offset) };
            else if (MathF.Abs(offset) < MinRoadDistance) position.X = road.X + MathF.CopySign(MinRoadDistance, offset);     // the road bends
            SpawnMonument(position, Vector3.Zero);
        }

        /// <summary>Picks a random monument, except for the two used last (if there are more) and those that the rider has not passed yet.</summary>
        public void SpawnMonument(Vector3 position, Vector3 initialScale)
        {
            int free = m_Monuments.Count(IsFree);
            if (free == 0) return;
            int chosen = Rng.Range(0, free);
            var monument = m_Monuments.First(it => IsFree(it) && chosen-- == 0);
            monument.Active = true;
            monument.Position = position;
            monument.LocalScale = initialScale;
            if (!m_CurrentObjects.Contains(monument)) m_CurrentObjects.Add(monument);
            if (MonumentCount <= RECENTLY_USED_COUNT) return;
            m_Monuments.Remove(monument);
            m_RecentlyUsed.Enqueue(monument);
            if (m_RecentlyUsed.Count > RECENTLY_USED_COUNT) m_Monuments.Add(m_RecentlyUsed.Dequeue());
        }

        static bool IsFree(Node monument) => !monument.Active || monument.Position.Z < FrameUpdateVariables.CenteredPosition.Z;

        public void Update()
        {
            for (int i = m_CurrentObjects.Count - 1; i >= 0; i--)
            {
                var monument = m_CurrentObjects[i];
                monument.LocalScale += new Vector3(Time.Delta * SCALE_SPEED);
                if (monument.LocalScale.X < 1) continue;
                monument.LocalScale = Vector3.One;
                m_CurrentObjects.RemoveAt(i);
            }
        }

        /// <summary>The terrain far ahead still changes while the path grows toward it.</summary>
        public void SnapToGround(TerrainGenerator terrain)
        {
            foreach (var monument in m_Monuments) SnapToGround(monument, terrain);
            foreach (var monument in m_RecentlyUsed) SnapToGround(monument, terrain);
        }

        static void SnapToGround(Node monument, TerrainGenerator terrain)
        {
            if (!IsFree(monument)) monument.Position = monument.Position with { Y = terrain.GetHeight(monument.Position) };
        }
    }
}
