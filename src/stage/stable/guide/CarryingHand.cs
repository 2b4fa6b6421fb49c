using Vorel.Sprites;

namespace Velmora.Stage;

/// <summary>A brush or a fruit that was tapped waits in the air: a hand shows where it is to be carried.</summary>
sealed class CarryingHand : ShowingHand
{
    public static void Make(Node scene, Games games, Node mouth, Node dirt)
    {
        foreach (var (game, goal) in ((StableTouchableGameController, Node)[])[(games.Food, mouth), (games.Brush, dirt)])
        {
            var it = Make<CarryingHand>(scene, 2.5f);
            (it.m_Game, it.m_Goal) = (game, goal);
        }
    }

    [Stored] public StableTouchableGameController m_Game = null!;
    [Stored] public Node m_Goal = null!;

    Node? carried;

    protected override void OnFirstFrame()
    {
        m_Hand.OnStartDelegate = Take;
        m_Hand.OnUpdateDelegate = Carry;
        m_Hand.OnDone = Drop;
    }

    protected override void OnFrame()
    {
        base.OnFrame();
        if (!m_Hand.IsPlaying) Drop();
    }

    // A shadow of the thing goes along.
    void Take()
    {
        Drop();
        if (m_Game.CurrentItem is not { Exists: true } item) return;
        carried = Copy(item, Node);
        foreach (var sprite in carried.All<VorelSprite>(inactive: true)) sprite.Alpha = 0.6f;
        Carry(Start);
    }

    void Carry(Vector3 place)
    {
        if (carried is { Exists: true }) carried.Position = place + V(0, 0, 40);
    }

    void Drop()
    {
        if (carried is { Exists: true } thing) Tween.Scale(thing, default, 0.15f).OnDone(() => Destroy(thing));
        carried = null;
    }

    // The first time the fairy carries the fruit herself. Her own brush is too small to say that the large one is to be taken.
    bool IsShownByFairy => m_Game is FoodGameController && !StableSaveManager.Instance.FoodFtuxComplete;

    protected override (Vector3 from, Vector3 to)? Way => m_Game.IsItemWanted && !IsShownByFairy
        ? (Start, Goal with { Z = -100 }) : null;

    Vector3 Start => m_Game.Node.Position with { Z = -100 };
    Vector3 Goal => m_Game is FoodGameController { Mouth: { } mouth } ? mouth : m_Goal.Position;
}
