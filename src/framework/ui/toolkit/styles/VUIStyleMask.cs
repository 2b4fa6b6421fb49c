using Vorel.Types;
using Vorel.UI.Utilities;

namespace Vorel.UI;

/// <summary>What of a control a style may touch.</summary>
[Flags]
public enum VUIStyleMask { Background = 1, SoundEffects = 2, Text = 4, Default = int.MaxValue }

public interface IVUIStylable;

/// <summary>Takes a style: a view gives its own to everything below it.</summary>
public interface IVUIStylable<T> : IVUIStylable
{
    T? Style { set; }
}

public class PlatformStyleMaskPair : SerializableKeyValuePair<int, VUIStyleMask>;

/// <summary>Masks by platform number.</summary>
public class PlatformStyleMaskDictionary : EditableSerializableDictionary<int, VUIStyleMask, PlatformStyleMaskPair>
{
    /// <summary>A platform's second entry gets a number that no platform has.</summary>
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
