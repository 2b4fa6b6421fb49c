using Engine;

namespace Velmora.Tests.Game.Earned;

/// What was paid for is there at once, and all of it.
public sealed class BoughtTests
{
    [Fact]
    public void Escape_right_after_buying_leaves_a_horse_that_can_be_visited()
    {
        using var play = new Play();
        Moments.All["horse bought"].Reach(play);
        play.Game.Press(Keys.Escape);
        play.Until<MainMenuView>(9).VisitStable();
        Assert.Equal(eCharacterId.MINT, play.Until<StableView>().CharacterId);
    }

    [Fact]
    public void New_armour_is_worn_before_its_smoke_has_cleared()
    {
        using var play = new Play();
        Moments.All["armour paid"].Reach(play);
        Assert.Single(StableDataManager.Instance.GetEquippedArmours(eCharacterId.LILY));
    }

    [Fact]
    public void New_armour_rides_along_though_its_smoke_has_not_cleared()
    {
        using var play = new Play();
        Moments.All["armour in smoke"].Reach(play);
        play.Until<StableView>().PlayGame();
        Assert.Single(play.Until<GameSceneView>().PlayerContext.RideDefinition.CharacterData.EquippedArmours);
    }
}
