using Engine;
using Vorel.Patterns.GameEvents;

namespace Velmora.Tests.Game.World;

public class GateTests
{
    [Theory]
    [InlineData("FINE")]
    [InlineData("STORM")]
    public void From_gate_to_land_the_light_only_falls(string weather)
    {
        using var saddle = Saddle.In(eBiomeId.FLOWER_FIELDS, hasPayoff: false);
        saddle.Ride.m_Weather!.UpdateWeatherFrequencyValues(new OrderedDictionary<string, WeatherFrequency> { [weather] = new(new(1000, 1000), new()) });
        saddle.Ride.m_Weather.CycleWeather();
        Jockey.Mount(saddle.Ride);
        for (int gate = 0; gate < 3; gate++)                              // at another hour each time
        {
            saddle.Game.Seconds(8 + gate * 14);
            GameEvents.Fire(CustomGameEvent.OnEndOfBiomeInitiated, this);
            saddle.Game.Seconds(gate % 2 * 2 + 0.5f);
            GameEvents.Fire(CustomGameEvent.OnPortalCollision, this);
            List<float> seen = [Light()];
            for (int i = 0; i < 60; i++)
            {
                saddle.Game.Frame();
                seen.Add(Light());
            }
            Assert.True(seen[0] > 50 && seen.Zip(seen.Skip(1)).All(pair => pair.Second < pair.First + 0.5f),
                $"gate {gate}: {string.Join(' ', seen.Select(it => $"{it:0}"))}");
        }
    }

    static float Light() => Node.Everywhere<Flare>().Where(it => it.Enabled && it.Node.ActiveInTree).Max(it => it.Brightness);
}
