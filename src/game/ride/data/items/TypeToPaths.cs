using Vorel.Types;

namespace Velmora;

public partial class PathItemGenerator
{
    [Record]
    public sealed class TypeToPathsPair : SerializableKeyValuePair<SegmentLaneCell.eType, List<string>>;

    /// <summary>Maps each cell type to the items that it can become. A duplicate type moves to the first unused one.</summary>
    [Record]
    public sealed class DictionaryOfTypeToPaths : EditableSerializableDictionary<SegmentLaneCell.eType, List<string>, TypeToPathsPair>
    {
        static readonly SegmentLaneCell.eType[] Types = Enum.GetValues<SegmentLaneCell.eType>();

        public override void OnAfterDeserialize()
        {
            Clear();
            for (int i = 0; i < KeyValuePairList.Count; i++)
            {
                TypeToPathsPair pair = KeyValuePairList[i];
                if (ContainsKey(pair.Key) && !MoveToFreeKey(pair, i)) continue;
                Add(pair.Key, pair.Value);
            }
        }

        bool MoveToFreeKey(TypeToPathsPair pair, int index)
        {
            if (index >= Types.Length)
            {
                Log.Warning("The table is full: it holds at most " + Types.Length + " entries.");
                return false;
            }
            foreach (SegmentLaneCell.eType type in Types)
            {
                if (ContainsKey(type)) continue;
                pair.Key = type;
                return true;
            }
            Log.Error("The pair cannot be added: an entry for " + pair.Key + " exists already.");
            return false;
        }
    }
}
