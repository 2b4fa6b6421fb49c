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

    // While the fairy teaches, she does it herself.
    static bool IsTaught => StableSaveManager.Instance is { BrushFtuxComplete: true, FoodFtuxComplete: true };

    protected override (Vector3 from, Vector3 to)? Way =>
        m_Game.HasItem && IsTaught ? (m_Game.Node.Position with { Z = -100 }, Goal with { Z = -100 }) : null;

    Vector3 Goal => m_Game is FoodGameController { Mouth: { } mouth } ? mouth : m_Goal.Position;
}
