using Vorel.Sprites;

namespace Velmora.Stage;

/// <summary>Shows a hand that drags a tapped brush or fruit, waiting in the air, to where it is used.</summary>
sealed class DragHint : GestureHint
{
    public static void Make(Node scene, StableGames games, Node mouth, Node dirt)
    {
        foreach (var (game, target) in ((StableTouchableGameController, Node)[])[(games.Food, mouth), (games.Brush, dirt)])
        {
            var it = Make<DragHint>(scene, 2.5f);
            (it.Game, it.TargetNode) = (game, target);
        }
    }

    [Stored] public StableTouchableGameController Game = null!;
    [Stored] public Node TargetNode = null!;

    Node? ghost;

    protected override void OnFirstFrame()
    {
        Hand.OnStartDelegate = CreateGhost;
        Hand.OnUpdateDelegate = MoveGhost;
        Hand.OnDone = RemoveGhost;
    }

    protected override void OnFrame()
    {
        base.OnFrame();
        if (!Hand.IsPlaying) RemoveGhost();
    }

    // A faded copy of the item moves along.
    void CreateGhost()
    {
        RemoveGhost();
        if (Game.CurrentItem is not { Exists: true } item) return;
        ghost = Copy(item, Node);
        foreach (var sprite in ghost.FindAll<VorelSprite>(includeInactive: true)) sprite.Alpha = 0.6f;
        MoveGhost(Start);
    }

    void MoveGhost(Vector3 position)
    {
        if (ghost is { Exists: true }) ghost.Position = position + V(0, 0, 40);
    }

    void RemoveGhost()
    {
        if (ghost is { Exists: true } oldGhost) Tween.Scale(oldGhost, default, 0.15f).OnComplete(() => Destroy(oldGhost));
        ghost = null;
    }

    // The first time, the fairy carries the fruit herself. Her own small brush would not tell players to drag the large one.
    bool IsShownByFairy => Game is FoodGameController && !StableSaveManager.Instance.FoodFtuxComplete;

    protected override (Vector3 from, Vector3 to)? Gesture => Game.IsItemWanted && !IsShownByFairy
        ? (Start, Target with { Z = -100 }) : null;

    Vector3 Start => Game.Node.Position with { Z = -100 };
    Vector3 Target => Game is FoodGameController { Mouth: { } mouth } ? mouth : TargetNode.Position;
}
