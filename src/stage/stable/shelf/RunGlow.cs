namespace Velmora.Stage;

/// <summary>The play button glows once the fairy may call the horse ready, unless something else calls just now. As long as there are lessons, it comes later.</summary>
sealed class RunGlow : Component
{
    const float Enough = 0.5f, EnoughInLessons = 0.75f, Pause = 0.5f;

    [Stored] public Node m_Halo = null!;
    [Stored] public StableFairyGuideBehaviour? m_Fairy;
    [Stored] public EmberMiniGameController? m_Embers;
    [Stored] public List<StableTouchableGameController> m_Hands = [];
    float next;

    public static void Light(Node button)
    {
        PayoffPieces.Halo(button);
        button.Add<RunGlow>().m_Halo = button.Children[^1];
    }

    protected override void OnCreated() => m_Halo.Active = false;

    protected override void OnFrame()
    {
        if ((next -= Time.Delta) > 0) return;
        next = Pause;
        if (Node.Everywhere<StableCharacterBehaviour>().FirstOrDefault() is { } horse && OwnHead.BreedOf(horse) is { } breed)
            m_Halo.Active = m_Fairy is not { IsPlaying: true } && m_Embers?.isPlayingGame() != true && !m_Hands.Exists(it => it.IsItemWanted)
                && StableDataManager.Instance.GetHappinessPoints(breed.Id) > (StableSaveManager.Instance.AllStableFtuxComplete ? Enough : EnoughInLessons);
    }
}
