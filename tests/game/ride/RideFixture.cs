using Engine;
using Vorel.Flow;
using Vorel.Settings.Configurations;

namespace Velmora.Tests.Game;

/// The whole game without window and sound, at the start of a ride.
sealed class RideFixture : IDisposable
{
    public readonly Headless Game;

    RideFixture(Headless game) => Game = game;

    public GameSceneView Ride => (GameSceneView)FlowManager.Instance.CurrentView!;
    public PlayerController Rider => Ride.Player;
    public PlayerContext Context => Ride.PlayerContext;

    /// The first ride of a new player.
    public static RideFixture First(int seed = 1, string? saveFolder = null) => Start(seed, saveFolder, static () => null);

    /// A ride in a single biome, by a player who knows the game.
    public static RideFixture In(eBiomeId biome, int seed = 1, bool hasPayoff = true, eCharacterId? horse = null, string? saveFolder = null,
        int frameRate = 60) => Start(seed, saveFolder, () =>
    {
        CustomSaveManager.Instance.HasCompletedNewFtux = true;
        return RideDefinition.CreateRide(horse ?? eCharacterId.LILY, new(horse ?? eCharacterId.LILY), [biome], hasPayoff, false, hasPayoff, false);
    }, frameRate);

    static RideFixture Start(int seed, string? saveFolder, Func<RideDefinition?> createRide, int frameRate = 60)
    {
        var game = WholeGame.Start(options => (options.Seed, options.SaveFolder, options.FixedStep) = (seed, saveFolder, 1.0 / frameRate));
        UserPreferences.AdvertisementsEnabled = false;                    // offers would wait for an answer
        game.Until(() => FlowManager.Current?.CurrentView != null, 60);
        FlowParameters parameters = new();
        if (createRide() is { } definition) parameters[GameSceneView.PARAM_KEY_RIDE_DEFINITION] = definition;
        game.Until(() => FlowManager.Instance.CurrentView is GameSceneView || FlowManager.Instance.TriggerAction("GO_TO_GAME_SCENE", parameters), 60);
        var it = new RideFixture(game);
        it.WaitForRide();
        return it;
    }

    public void StartRide(RideDefinition ride)
    {
        var before = Ride;
        FlowManager.Instance.TriggerAction("RESET_GAME_SCENE", new() { [GameSceneView.PARAM_KEY_RIDE_DEFINITION] = ride });
        Game.Until(() => before == null || FlowManager.Instance.CurrentView is { } view && view != before, 20);
        WaitForRide();
    }

    public void WaitForRide() => Game.Until(() => FlowManager.Current is { CurrentView: GameSceneView, IsBusy: false }, 60);

    /// Runs until the horse gallops.
    public void Gallop(float speed = 15) => Game.Until(() => FrameUpdateVariables.Speed >= speed, 40);

    public void Dispose() => Game.Dispose();
}
