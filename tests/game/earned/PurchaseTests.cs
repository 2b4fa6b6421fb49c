using Engine;

namespace Velmora.Tests.Game.Earned;

/// Whatever was paid for is there at once, and complete.
public sealed class PurchaseTests
{
    [Fact]
    public void Escape_right_after_buying_leaves_a_horse_that_can_be_visited()
    {
        using var session = new PlaySession();
        Moments.All["horse bought"].Reach(session);
        session.Game.Press(Keys.Escape);
        session.Until<MainMenuView>(9).GoToStable();
        Assert.Equal(eCharacterId.MINT, session.Until<StableView>().CharacterId);
    }

    [Fact]
    public void New_armour_is_worn_before_its_smoke_has_cleared()
    {
        using var session = new PlaySession();
        Moments.All["armour paid"].Reach(session);
        Assert.Single(StableDataManager.Instance.GetEquippedArmours(eCharacterId.LILY));
    }

    [Fact]
    public void New_armour_is_worn_on_a_ride_that_starts_before_its_smoke_has_cleared()
    {
        using var session = new PlaySession();
        Moments.All["armour in smoke"].Reach(session);
        session.Until<StableView>().PlayGame();
        Assert.Single(session.Until<GameSceneView>().PlayerContext.RideDefinition.CharacterData.EquippedArmours);
    }
}
