using Vorel.Types;
using static Velmora.DayCycleController;

namespace Velmora;

/// <summary>Values for each time of day. A time that occurs twice goes to the one as many places later as it stands in the list.</summary>
public abstract class DayTable<TValue, TPair> : EditableSerializableDictionary<eTimeOfDay, TValue, TPair>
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
public class ColorDataDictionary : DayTable<Color, ColorDataPair>;

public class EnvironmentColorDataPair : SerializableKeyValuePair<eTimeOfDay, WeatherEffect.EnvrionmentColoration>;
public class EnvironmentColorDataDictionary : DayTable<WeatherEffect.EnvrionmentColoration, EnvironmentColorDataPair>;

public class SkyPositionsDataPair : SerializableKeyValuePair<eTimeOfDay, FineWeatherEffect.sSkyItemPositions>;
public class SkyPositionsDictionary : DayTable<FineWeatherEffect.sSkyItemPositions, SkyPositionsDataPair>;

public class FogDataPair : SerializableKeyValuePair<eTimeOfDay, FogWeatherEffect.sFogData>;
public class FogDataDictionary : DayTable<FogWeatherEffect.sFogData, FogDataPair>;

public class FloatDataPair : SerializableKeyValuePair<eTimeOfDay, float>;
public class FloatDataDictionary : DayTable<float, FloatDataPair>;
