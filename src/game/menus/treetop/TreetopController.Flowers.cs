// Which parts of the tree belong to which flower of which horse.
using System.Numerics;
using Engine;
using Vorel.Types;

namespace Velmora;

public partial class TreetopController
{
    /// <summary>One place on a branch: a bud until the flower is won.</summary>
    [Record]
    public class TreeComponent
    {
        [Stored] public Node? m_Cluster, m_Flower, m_Bud;

        public void SetCluster(Node cluster) => m_Cluster = cluster;
        public void SetFlower(Node flower) => m_Flower = flower;
        public void SetBud(Node bud) => m_Bud = bud;
        public Vector3 FlowerPosition => m_Flower != null ? m_Flower.Position : default;

        public void SetBloomState(bool isBloomed)
        {
            if (m_Cluster != null) m_Cluster.Active = isBloomed;
            if (m_Flower != null) m_Flower.Active = isBloomed;
            if (m_Bud != null) m_Bud.Active = !isBloomed;
        }
    }

    public class AchievementTreeComponentPair : SerializableKeyValuePair<int, TreeComponent>;
    public class CharacterTreeComponentPair : SerializableKeyValuePair<string, AchievementTreeComponentDictionary>;
    public class CharacterTreeComponentDictionary : TextKeyedDictionary<AchievementTreeComponentDictionary, CharacterTreeComponentPair>;

    /// <summary>Flowers count from 1. A number that occurs twice moves on by its place in the list.</summary>
    public class AchievementTreeComponentDictionary : EditableSerializableDictionary<int, TreeComponent, AchievementTreeComponentPair>
    {
        public override void OnAfterDeserialize()
        {
            _dictionary.Clear();
            for (int i = 0; i < KeyValuePairList.Count; i++)
            {
                int key = KeyValuePairList[i].Key;
                if (_dictionary.ContainsKey(key)) key += i;
                while (_dictionary.ContainsKey(key)) key++;
                _dictionary.Add(key, KeyValuePairList[i].Value);
            }
        }
    }
}

public class PositionDataPair : SerializableKeyValuePair<string, List<Vector3>>;
public class PositionDataDictionary : TextKeyedDictionary<List<Vector3>, PositionDataPair>;
