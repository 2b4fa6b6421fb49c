using System.Numerics;
using Engine;

namespace Velmora;

public partial class Biome
{
    /// <summary>The large things of one side: they rise beside the road, far ahead.</summary>
    [Record]
    public sealed class SideMonumentController
    {
        public const float SCALE_SPEED = 0.2f;
        public const int RECENTLY_USED_COUNT = 2;

        [Stored] public List<Node> m_Monuments = [];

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
            if (m_SpawnAnchor != null) SpawnMonument(m_SpawnAnchor.Position, Vector3.Zero);
        }

        /// <summary>The two that were used last are left out, where there are more.</summary>
        public void SpawnMonument(Vector3 position, Vector3 initialScale)
        {
            if (m_Monuments.Count == 0) return;
            var monument = m_Monuments[Dice.Range(0, m_Monuments.Count)];
            monument.Active = true;
            monument.Position = position;
            monument.LocalScale = initialScale;
            if (!m_CurrentObjects.Contains(monument)) m_CurrentObjects.Add(monument);
            if (MonumentCount <= RECENTLY_USED_COUNT) return;
            m_Monuments.Remove(monument);
            m_RecentlyUsed.Enqueue(monument);
            if (m_RecentlyUsed.Count > RECENTLY_USED_COUNT) m_Monuments.Add(m_RecentlyUsed.Dequeue());
        }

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
    }
}
