namespace Velmora.Stage;

/// <summary>The play button glows once the horse has enough energy for a good ride.</summary>
sealed class RunGlow : Component
{
    const float Enough = 0.75f, Pause = 0.5f;

    [Stored] public Node m_Halo = null!;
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
            m_Halo.Active = StableDataManager.Instance.GetHappinessPoints(breed.Id) >= Enough;
    }
}
