using Vorel.Types;
using Vorel.UI.Utilities;

namespace Vorel.UI;

/// What of a control a style may touch.
[Flags]
public enum VUIStyleMask { Background = 1, SoundEffects = 2, Text = 4, Default = int.MaxValue }

public interface IVUIStylable;

/// Takes a style: a view gives its own to everything below it.
public interface IVUIStylable<T> : IVUIStylable
{
    T? Style { set; }
}

public class PlatformStyleMaskPair : SerializableKeyValuePair<int, VUIStyleMask>;

/// Masks by platform number.
public class PlatformStyleMaskDictionary : EditableSerializableDictionary<int, VUIStyleMask, PlatformStyleMaskPair>
{
    /// A platform's second entry gets a number that no platform has.
    public override void OnAfterDeserialize()
    {
        _dictionary.Clear();
        for (int i = 0; i < KeyValuePairList.Count; i++)
        {
            var (platform, mask) = (KeyValuePairList[i].Key, KeyValuePairList[i].Value);
            if (_dictionary.TryAdd(platform, mask) || _dictionary.TryAdd(platform + i, mask)) continue;
            Log.Warning($"The style mask {mask} for platform {platform} is one too many and is left out");
        }
    }

    internal VUIStyleMask Choose(VUIStyleMask otherwise) => TryGetValue(PlatformUtility.GetTargetPlatform(), out var mask) ? mask : otherwise;
}
