using Vorel.Types;

namespace Velmora;

/// <summary>Dictionaries with string keys that are stored in templates. A duplicate key is renamed.</summary>
public sealed partial class CustomSerializableDictionary : Component
{
    public class StringIntPair : SerializableKeyValuePair<string, int>;
    public class StringIntDictionary : TextKeyedDictionary<int, StringIntPair>;

    public class StringStringPair : SerializableKeyValuePair<string, string>;
    public class StringStringDictionary : TextKeyedDictionary<string, StringStringPair>;

    public class StringColorPair : SerializableKeyValuePair<string, Color>;
    public class StringColorDictionary : TextKeyedDictionary<Color, StringColorPair>;

    public class StringVector3Pair : SerializableKeyValuePair<string, Vector3>;
    public class StringVector3Dictionary : TextKeyedDictionary<Vector3, StringVector3Pair>;

    public class StringAmbienceMusicClipsPair : SerializableKeyValuePair<string, AmbienceMusic.AmbienceMusicClips>;
    public class StringAmbienceMusicClipsDictionary : TextKeyedDictionary<AmbienceMusic.AmbienceMusicClips, StringAmbienceMusicClipsPair>;

    public class StringMinMaxFloatPair : SerializableKeyValuePair<string, MinMaxFloat>;
    public class StringMinMaxFloatDictionary : TextKeyedDictionary<MinMaxFloat, StringMinMaxFloatPair>;
}
