using Engine;
using Vorel.Events;
using Vorel.Patterns.GameEvents;
using Vorel.Types;

namespace Velmora.Tests.Framework.Foundation;

public sealed class EventTests : IDisposable
{
    readonly Headless game = Headless.Start();
    public void Dispose() => game.Dispose();

    sealed class Handler
    {
        public int Count;
        void OnGameEventExample1(object sender, object[] args) => Count += (int)args[0];
    }

    [Fact]
    public void The_method_named_like_the_event_is_called_once_per_registration()
    {
        var handler = new Handler();
        GameEvents.Fire(GameEvent.OnGameEventExample1, this, 1);
        GameEvents.Register(GameEvent.OnGameEventExample1, handler);
        GameEvents.Register(GameEvent.OnGameEventExample1, handler);
        GameEvents.Register(GameEvent.OnGameEventExample1, null);
        GameEvents.Fire("OnGameEventExample1", this, 1);
        Assert.Equal(2, handler.Count);

        GameEvents.Unregister(GameEvent.OnGameEventExample1, handler);
        GameEvents.Fire(GameEvent.OnGameEventExample1, this, 1);
        Assert.Equal(3, handler.Count);
    }

    [Fact]
    public void A_handler_without_the_method_logs_a_warning()
    {
        var warnings = new List<string>();
        void OnWritten(string level, string text) { if (level == "warning") warnings.Add(text); }
        Log.Written += OnWritten;
        GameEvents.Register(GameEvent.OnGameEventExample1, "text");
        Log.Written -= OnWritten;
        Assert.Equal(["Object text doesn't handle the game event OnGameEventExample1"], warnings);
    }

    public sealed class TextEvent : ScriptableEvent<string>;
    public sealed class TextHandler : ScriptableEventHandler<string>;

    [Fact]
    public void An_event_asset_reaches_enabled_handlers_once()
    {
        var received = new List<string?>();
        var asset = DataAsset.Make<TextEvent>();
        var handler = new Node("Handler").Add<TextHandler>();
        handler.Event = asset;
        handler.Response.Add(received.Add);
        handler.Enabled = false;
        asset.Invoke("off");
        handler.Enabled = true;
        asset.Invoke("on");
        asset.Invoke();
        Assert.Equal(["on", null], received);
    }

    sealed class Weather : TypeSafeEnum
    {
        public static readonly Weather NONE = new(), LIGHT_RAIN = new(), FINE = NONE;
        static Weather() { }
        public static implicit operator Weather(string value) => CastedImplicitOperator<Weather>(value);
    }

    sealed class Mood : TypeSafeEnum
    {
        public static readonly Mood NONE = new();
        static Mood() { }
    }

    [Fact]
    public void Named_values_are_found_by_their_text_within_their_class()
    {
        Assert.Equal("LIGHT_RAIN", Weather.LIGHT_RAIN.Value);
        Assert.Same(Weather.LIGHT_RAIN, (Weather)"LIGHT_RAIN");
        Assert.Equal("NONE", Weather.FINE);
        Assert.Equal([Weather.NONE, Weather.LIGHT_RAIN], Weather.NONE.Values);
        Assert.Same(Mood.NONE, TypeSafeEnum.CastedImplicitOperator<Mood>("NONE"));
        Assert.Same(Weather.NONE, (Weather)"NONE");
        Assert.Throws<InvalidCastException>(() => (Weather)"light_rain");
        Assert.False(TypeSafeEnum.TryGetCastedValue<Mood>("LIGHT_RAIN", out _));
    }
}
