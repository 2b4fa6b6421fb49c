using Engine;
using Vorel.Cameras;
using Vorel.Flow;

namespace Velmora.Tests.Game;

/// Whatever moves across the whole screen slows down before it stops.
public class CarouselMotionTests
{
    const float MinTopSpeed = 20, MaxLastStep = 6;                          // units per frame: at full speed, and just before stopping

    static void AssertStopsSmoothly(MenuFixture fixture, Func<float> getPosition, Func<bool> isOver)
    {
        var steps = new List<float>();
        float previous = getPosition();
        fixture.Game.Until(() =>
        {
            float current = getPosition(), step = MathF.Abs(current - previous);
            if (step > 0.01f) steps.Add(step);
            previous = current;
            return isOver();
        }, 20);
        Assert.True(steps.Max() > MinTopSpeed, $"It never travelled: {steps.Max()}");
        Assert.InRange(steps.TakeLast(2).Max(), 0, MaxLastStep);                   // the very last step may be cut short
    }

    [Fact]
    public void The_carousel_stops_smoothly()
    {
        using var fixture = MenuFixture.AtCarousel();
        var carousel = Node.FindEverywhere<CarouselScrollItemController>().Single();
        var container = carousel.ItemContainers[carousel.SelectedIndex];
        carousel.ScrollToNext();
        var nextHorse = (LockableCarouselScrollDataItem)carousel.ScrollData!.ComponentList[carousel.CurrentScrollBehaviour!.ScrollToIndex];
        var ember = nextHorse.m_AdjustVisuals!.m_LeftVisual!.Node;
        float emberX = ember.LocalPosition.X;
        AssertStopsSmoothly(fixture, () => container.Position.X, () => !carousel.IsScrolling);
        Assert.Equal(emberX, ember.LocalPosition.X, 1f);                           // the price must not jump aside either as its horse arrives
    }

    /// She hovers where the finger starts.
    [Theory]
    [InlineData(0, 0), InlineData(-300, 1)]
    public void Swipes_can_start_on_the_fairy(int distance, int turns)
    {
        using var fixture = MenuFixture.AtCarousel();
        fixture.Game.Seconds(2);
        var carousel = Node.FindEverywhere<CarouselScrollItemController>().Single();
        int before = carousel.SelectedIndex;
        var fairy = CameraManager.Instance.GUICamera!.WorldToScreen(Node.FindEverywhere<FairyGuide>().Single().Node.Position);
        fixture.Game.Drag(new(fairy.X, fairy.Y), new System.Numerics.Vector2(fairy.X, fairy.Y) + WholeGame.ToPixels(distance, 0), 0.3f);
        fixture.Game.Seconds(3);
        Assert.Equal((before + turns) % carousel.ItemContainers.Count, carousel.SelectedIndex);
    }

    /// The fingers of a small flat hand land one after another.
    [Fact]
    public void A_sweep_with_several_fingers_moves_by_one_horse()
    {
        const int Duration = 12;                                                // frames
        int[] landings = [0, 3, 4];
        using var fixture = MenuFixture.AtCarousel();
        fixture.Game.Seconds(2);
        var carousel = Node.FindEverywhere<CarouselScrollItemController>().Single();
        int before = carousel.SelectedIndex;
        for (int frame = 0; frame <= landings[^1] + Duration; frame++)
        {
            for (int finger = 0; finger < landings.Length; finger++)
            {
                int step = frame - landings[finger];
                var position = WholeGame.At(100 + 70 * finger - 30 * step, 0);
                if (step is 0 or Duration) Headless.Finger(finger, step == 0, position);
                else if (step is > 0 and < Duration) Headless.MoveFinger(finger, position);
            }
            fixture.Game.Frame();
        }
        fixture.Game.Seconds(3);
        Assert.Equal((before + 1) % carousel.ItemContainers.Count, carousel.SelectedIndex);
    }

    /// A tap on it opens the horse's page; a finger that passes across it does not.
    [Fact]
    public void Swipes_can_start_on_a_price()
    {
        using var fixture = MenuFixture.AtCarousel();
        EmberManager.Instance.SetTotalEmbers(5000);
        fixture.Game.Seconds(1);
        fixture.Game.Drag(WholeGame.At(-183, 116), WholeGame.At(-483, 116), 0.3f);
        fixture.Game.Seconds(3);
        var carousel = Node.FindEverywhere<CarouselScrollItemController>().Single();
        int before = carousel.SelectedIndex;
        var price = ((LockableCarouselScrollDataItem)carousel.GetSelectedComponent()!).m_EmberPriceObject!;
        var position = CameraManager.Instance.GUICamera!.WorldToScreen(price.Position);
        fixture.Game.Drag(new(position.X, position.Y), new System.Numerics.Vector2(position.X, position.Y) - WholeGame.ToPixels(300, 0), 0.3f);
        fixture.Game.Seconds(3);
        Assert.Equal((before + 1) % carousel.ItemContainers.Count, carousel.SelectedIndex);
        Assert.IsType<MainMenuView>(FlowManager.Instance.CurrentView);
    }

    /// The price below it does, too. The button shrinks under a finger that rests for a moment.
    [Theory, InlineData(-50, -100), InlineData(50, -100), InlineData(0, 74), InlineData(-74, 0), InlineData(74, 0)]
    public void A_horses_page_opens_from_anywhere_on_its_lock(int offsetX, int offsetY)
    {
        using var fixture = MenuFixture.AtCarousel();
        fixture.Game.Seconds(1);
        fixture.Game.Press(Keys.Right);
        fixture.Game.Seconds(3);
        var horse = (LockableCarouselScrollDataItem)Node.FindEverywhere<CarouselScrollItemController>().Single().GetSelectedComponent()!;
        Assert.False(horse.m_StartGameButton.Sprite!.MeshRenderer.Enabled);                   // it would show behind the lock
        var position = CameraManager.Instance.GUICamera!.WorldToScreen(horse.m_LockVisual!.Position + new System.Numerics.Vector3(offsetX, offsetY, 0));
        fixture.Game.Drag(new(position.X, position.Y), new(position.X, position.Y), 0.2f);
        fixture.Arrive("STORE_POPUP");
        Assert.Equal(horse.CharacterId, CarouselItemManager.LastSelectedCharacter);
    }

    [Theory]
    [InlineData("GO_TO_TREETOP", "TREETOP"), InlineData("GO_TO_TROPHY_MENU", "TROPHY_MENU")]
    public void Transitions_to_other_screens_stop_smoothly(string action, string key)
    {
        using var fixture = MenuFixture.AtCarousel();
        Assert.True(FlowManager.Instance.TriggerAction(action));
        AssertStopsSmoothly(fixture, () => CameraManager.Instance.GUICamera!.Node.Position.Y, () => MenuFixture.IsIdleAt(key));
    }
}
