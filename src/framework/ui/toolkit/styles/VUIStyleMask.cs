using Vorel.Types;
using Vorel.UI.Utilities;

namespace Vorel.UI;

/// <summary>The parts of a control that a style may change.</summary>
[Flags]
public enum VUIStyleMask { Background = 1, SoundEffects = 2, Text = 4, Default = int.MaxValue }

public interface IVUIStylable;

/// <summary>Receives a style. A view passes its own to everything below it.</summary>
public interface IVUIStylable<T> : IVUIStylable
{
    T? Style { set; }
}

public class PlatformStyleMaskPair : SerializableKeyValuePair<int, VUIStyleMask>;

/// <summary>Style masks by platform number.</summary>
public class PlatformStyleMaskDictionary : EditableSerializableDictionary<int, VUIStyleMask, PlatformStyleMaskPair>
{
    /// <summary>Stores a platform's second entry under a higher number, which may be that of another platform.</summary>
    public override void OnAfterDeserialize()
    {
        _dictionary.Clear();
        for (int i = 0; i < KeyValuePairList.Count; i++)
        {
            var (platform, mask) = (KeyValuePairList[i].Key, KeyValuePairList[i].Value);
            if (_dictionary.TryAdd(platform, mask) || _dictionary.TryAdd(platform + i, mask)) continue;
            Log.Warning($"Ignored a duplicate style mask for platform {platform}: {mask}");
        }
    }

    internal VUIStyleMask GetForPlatform(VUIStyleMask defaultMask) => TryGetValue(PlatformUtility.GetTargetPlatform(), out var mask) ? mask : defaultMask;
}
