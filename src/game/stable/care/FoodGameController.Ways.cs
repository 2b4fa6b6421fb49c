// The last bit of the way a fruit goes by itself: into the mouth, or home to its shelf.

using Vorel.Audio;

namespace Velmora;

public partial class FoodGameController
{
    const float BiteTime = 0.14f, Flight = 900, BiteScale = 0.55f, Patience = 8;

    // What is bitten is heard when it is there.
    void FlyToMouth(Sound? bite)
    {
        if (m_CurrentItem is not { Exists: true } fruit || Mouth is not { } mouth)
        {
            AudioManager.Instance.PlaySFX(bite);
            return;
        }
        float time = MathF.Max(BiteTime, Vector2.Distance(new(fruit.Position.X, fruit.Position.Y), new(mouth.X, mouth.Y)) / Flight);
        Tween.KillAll(fruit);
        m_StableBaseTrayItem?.RefreshItem();
        m_CurrentItem = null;
        Tween.Scale(fruit, new(BiteScale), time);
        var from = fruit.Position;                                                          // the head turns meanwhile
        Tween.Value(fruit, () => 0, way => fruit.Position = Vector3.Lerp(from, (Mouth ?? mouth) with { Z = from.Z }, way), 1, time).OnDone(() =>
        {
            AudioManager.Current?.PlaySFX(bite);
            Destroy(fruit);
        });
    }

    // One that was only tapped waits for a hand, but not for ever. While feeding is taught it stays.
    void WaitForHand()
    {
        if (StableSaveManager.Instance.FoodFtuxComplete && HasWaited(Patience)) FloatHome();
    }
}
