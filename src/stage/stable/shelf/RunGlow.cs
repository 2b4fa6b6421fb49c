namespace Velmora.Stage;

/// <summary>The play button glows once the fairy may call the horse ready, unless something else calls just now. As long as there are lessons, it comes later.</summary>
sealed class RunGlow : Component
{
    const float Enough = 0.5f, EnoughInLessons = 0.75f, Pause = 0.5f;

    [Stored] public Node m_Halo = null!;
    [Stored] public StableFtuxContext m_Lessons = null!;
    float next;

    public static void Light(Node button, StableFtuxContext lessons)
    {
        var it = button.Add<RunGlow>();
        (it.m_Halo, it.m_Lessons) = (PayoffPieces.Halo(button), lessons);
    }

    protected override void OnCreated() => m_Halo.Active = false;

    protected override void OnFrame()
    {
        if ((next -= Time.Delta) > 0) return;
        next = Pause;
        if (Node.Everywhere<StableCharacterBehaviour>().FirstOrDefault() is { } horse && OwnHead.BreedOf(horse) is { } breed)
            m_Halo.Active = m_Lessons is { HasTime: true, IsTeaching: false, FairyGuide: not { IsPlaying: true } }
                && StableDataManager.Instance.GetHappinessPoints(breed.Id) > (StableSaveManager.Instance.AllStableFtuxComplete ? Enough : EnoughInLessons);
    }
}
