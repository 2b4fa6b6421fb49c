// The last bit of the way into the mouth a fruit goes by itself.

using Vorel.Audio;

namespace Velmora;

public partial class FoodGameController
{
    const float BiteTime = 0.14f, Flight = 900, BiteScale = 0.55f;

    // What is bitten is heard when it is there.
    void FlyToMouth(Sound? bite)
    {
        if (Mouth is not { } mouth || TakeOff() is not { } fruit)
        {
            AudioManager.Instance.PlaySFX(bite);
            return;
        }
        float time = MathF.Max(BiteTime, Vector2.Distance(new(fruit.Position.X, fruit.Position.Y), new(mouth.X, mouth.Y)) / Flight);
        Tween.Scale(fruit, new(BiteScale), time);
        var from = fruit.Position;                                                          // the head turns meanwhile
        Tween.Value(fruit, () => 0, way => fruit.Position = Vector3.Lerp(from, (Mouth ?? mouth) with { Z = from.Z }, way), 1, time).OnDone(() =>
        {
            AudioManager.Current?.PlaySFX(bite);
            Destroy(fruit);
        });
    }
}
