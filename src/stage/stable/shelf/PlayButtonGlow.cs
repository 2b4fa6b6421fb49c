namespace Velmora.Stage;

/// <summary>Makes the play button glow once the horse is happy enough, unless the fairy speaks or teaches.
/// It takes more happiness while lessons are left.</summary>
sealed class PlayButtonGlow : Component
{
    const float MinHappiness = 0.5f, MinHappinessInLessons = 0.75f, CheckInterval = 0.5f;

    [Stored] public Node Halo = null!;
    [Stored] public StableFtuxContext Lessons = null!;
    float timeUntilCheck;

    public static void AddTo(Node button, StableFtuxContext lessons)
    {
        var it = button.Add<PlayButtonGlow>();
        (it.Halo, it.Lessons) = (PayoffUi.Halo(button), lessons);
    }

    protected override void OnCreated() => Halo.Active = false;

    protected override void OnFrame()
    {
        if ((timeUntilCheck -= Time.Delta) > 0) return;
        timeUntilCheck = CheckInterval;
        if (Node.FindEverywhere<StableCharacterBehaviour>().FirstOrDefault() is { } horse && HorseHeadIcon.BreedOf(horse) is { } breed)
            Halo.Active = Lessons is { IsPlayerFree: true, IsTeaching: false, FairyGuide: not { IsPlaying: true } }
                && StableDataManager.Instance.GetHappinessPoints(breed.Id)
                    > (StableSaveManager.Instance.AllStableFtuxComplete ? MinHappiness : MinHappinessInLessons);
    }
}
