using Vorel.Types;
using static Velmora.DayCycleController;

namespace Velmora;

/// <summary>Values per time of day. The key of a duplicate entry is shifted by the entry's index in the list.</summary>
public abstract class TimeOfDayDictionary<TValue, TPair> : EditableSerializableDictionary<eTimeOfDay, TValue, TPair>
    where TPair : SerializableKeyValuePair<eTimeOfDay, TValue>, new()
{
    public override void OnAfterDeserialize()
    {
        _dictionary.Clear();
        _dictionary.EnsureCapacity(KeyValuePairList.Count);
        for (int i = 0; i < KeyValuePairList.Count; i++)
        {
            var pair = KeyValuePairList[i];
            if (!_dictionary.TryAdd(pair.Key, pair.Value)) _dictionary.TryAdd(pair.Key + i, pair.Value);
        }
    }
}

public class ColorDataPair : SerializableKeyValuePair<eTimeOfDay, Color>;
public class ColorDataDictionary : TimeOfDayDictionary<Color, ColorDataPair>;

public class EnvironmentColorDataPair : SerializableKeyValuePair<eTimeOfDay, WeatherEffect.EnvrionmentColoration>;
public class EnvironmentColorDataDictionary : TimeOfDayDictionary<WeatherEffect.EnvrionmentColoration, EnvironmentColorDataPair>;

public class SkyPositionsDataPair : SerializableKeyValuePair<eTimeOfDay, FineWeatherEffect.sSkyItemPositions>;
public class SkyPositionsDictionary : TimeOfDayDictionary<FineWeatherEffect.sSkyItemPositions, SkyPositionsDataPair>;

public class FogDataPair : SerializableKeyValuePair<eTimeOfDay, FogWeatherEffect.sFogData>;
public class FogDataDictionary : TimeOfDayDictionary<FogWeatherEffect.sFogData, FogDataPair>;

public class FloatDataPair : SerializableKeyValuePair<eTimeOfDay, float>;
public class FloatDataDictionary : TimeOfDayDictionary<float, FloatDataPair>;
