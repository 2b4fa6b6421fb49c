using Vorel.Types;
using static Velmora.TieredOptimizationHelper;

namespace Velmora;

/// <summary>Values per device class; a missing class uses the nearest one.</summary>
public sealed class TieredOptimizationDictionaries : Component
{
    [Record]
    public struct sFrequencyValues(float startingProbability, int nbCyclesUntilForced)
    {
        [Stored] public float m_StartingProbability = startingProbability;
        [Stored] public int m_NbCyclesUntilForced = nbCyclesUntilForced;

        public readonly float StartingProbability => m_StartingProbability;
        public readonly int NbCyclesUntilForced => m_NbCyclesUntilForced;
    }

    public class OptimizedFrequency : SerializableKeyValuePair<eDeviceClass, sFrequencyValues>;
    public class OptimizedFloatValue : SerializableKeyValuePair<eDeviceClass, float>;
    public class OptimizedParticleSystem : SerializableKeyValuePair<eDeviceClass, Particles>;

    public abstract class TierTable<TValue, TPair> : EditableSerializableDictionary<eDeviceClass, TValue, TPair>
        where TPair : SerializableKeyValuePair<eDeviceClass, TValue>, new()
    {
        public IReadOnlyCollection<eDeviceClass> ReadonlyKeys => [.. Keys];

        protected TValue? GetForDeviceClass(eDeviceClass deviceClass)
        {
            if (Count == 0) return default;
            return TryGetValue(deviceClass, out var value) ? value : this[GetNextBestDeviceClass(Keys, deviceClass)];
        }

        /// <summary>A duplicate class moves to the lowest free one.</summary>
        public override void OnAfterDeserialize()
        {
            _dictionary.Clear();
            for (int i = 0; i < KeyValuePairList.Count; i++)
            {
                var pair = KeyValuePairList[i];
                if (_dictionary.TryAdd(pair.Key, pair.Value)) continue;
                if (i >= DEVICE_CLASS_COUNT)
                {
                    Log.Warning($"Dictionary is full. It can only contain {DEVICE_CLASS_COUNT} entries.");
                    continue;
                }
                for (var free = eDeviceClass.LOW_END; (int)free < DEVICE_CLASS_COUNT; free++)
                {
                    if (_dictionary.ContainsKey(free)) continue;
                    pair.Key = free;
                    _dictionary.Add(free, pair.Value);
                    break;
                }
            }
        }
    }

    public class OptimizedFrequencies : TierTable<sFrequencyValues, OptimizedFrequency>
    {
        public sFrequencyValues GetFrequencyValues(eDeviceClass deviceClass) => GetForDeviceClass(deviceClass);
    }

    public class OptimizedFloatValues : TierTable<float, OptimizedFloatValue>
    {
        public float GetFloatValue(eDeviceClass deviceClass) => GetForDeviceClass(deviceClass);
    }

    public class OptimizedParticleSystems : TierTable<Particles, OptimizedParticleSystem>
    {
        public Particles? GetParticleSystem(eDeviceClass deviceClass) => GetForDeviceClass(deviceClass);
    }
}
