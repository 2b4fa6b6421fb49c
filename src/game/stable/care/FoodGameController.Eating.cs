// Moves a fruit the last bit of the way into the mouth.

using Vorel.Audio;

namespace Velmora;

public partial class FoodGameController
{
    const float MinFlightTime = 0.14f, FlightSpeed = 900, BiteScale = 0.55f;

    // The bite is heard when the fruit arrives.
    void FlyToMouth(Sound? bite)
    {
        if (Mouth is not { } mouth || DetachItem() is not { } fruit)
        {
            AudioManager.Instance.PlaySFX(bite);
            return;
        }
        float time = MathF.Max(MinFlightTime, Vector2.Distance(new(fruit.Position.X, fruit.Position.Y), new(mouth.X, mouth.Y)) / FlightSpeed);
        Tween.Scale(fruit, new(BiteScale), time);
        var from = fruit.Position;                                                          // the end is read in every frame, as the head turns
        Tween.Value(fruit, () => 0, progress => fruit.Position = Vector3.Lerp(from, (Mouth ?? mouth) with { Z = from.Z }, progress), 1, time).OnComplete(() =>
        {
            AudioManager.Current?.PlaySFX(bite);
            Destroy(fruit);
        });
    }
}
