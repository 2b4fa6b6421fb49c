using Vorel.Analytics.Events;

namespace Vorel.Analytics.Events
{
    public interface IEvent
    {
        TelemetryEvent? TelemetryEvent { get; }
        void Create();
        void AddProperty(string key, string value);
    }

    /// <summary>Base class for events that have their own type.</summary>
    public abstract class Event : IEvent
    {
        public virtual string EventName => "";
        public TelemetryEvent? TelemetryEvent { get; private set; }

        public void Create()
        {
            if (string.IsNullOrEmpty(EventName)) throw new InvalidOperationException($"{GetType().Name} has no name.");
            TelemetryEvent ??= new(EventName);
        }

        public void AddProperty(string key, string value) => TelemetryEvent?.AddParameter(key, value);
    }
}

namespace Vorel.Analytics.Services
{
    /// <summary>Events that several places fill in before they are logged. Only one event of each type is pending at a time.</summary>
    public interface IEventService
    {
        T Create<T>() where T : class, IEvent, new();
        T Get<T>() where T : class, IEvent, new();
        void LogEvent<T>() where T : class, IEvent, new();
    }

    public class EventService : IEventService
    {
        static readonly Dictionary<Type, IEvent> _events = [];
        static EventService() => Statics.OnReset(_events.Clear);

        public T Create<T>() where T : class, IEvent, new()
        {
            if (_events.GetValueOrDefault(typeof(T)) is T pending) return pending;
            var newEvent = new T();
            newEvent.Create();
            _events[typeof(T)] = newEvent;
            return newEvent;
        }

        public T Get<T>() where T : class, IEvent, new() => Create<T>();

        public void LogEvent<T>() where T : class, IEvent, new()
        {
            VorelTelemetry.LogEvent(_events[typeof(T)].TelemetryEvent!, false);
            _events.Remove(typeof(T));
        }
    }
}
