using System.Numerics;
using Vorel.Analytics;
using Vorel.Audio;
using Vorel.Flow;
using Vorel.UI.Configurations;
using Vorel.UI.Initialization;

namespace Vorel.UI
{
    /// Something that happens with the button beside it.
    public class VUIButtonEffect : Component
    {
        [Stored] public string ConfigID = "";
        protected IVUIButton? Button;

        protected override void OnCreated()
        {
            Button = Node.Get<IVUIButton>();
            VUIInitializer.ConfigurationUpdated += OnConfigurationUpdated;
            if (VUIInitializer.Configuration != null) OnConfigurationUpdated(VUIInitializer.Configuration);
        }

        protected override void OnEnabled()
        {
            if (Button == null) return;
            Button.Deselected += OnButtonDeselected;
            Button.Pressed += OnButtonPressed;
            Button.Released += OnButtonReleased;
            Button.Selected += OnButtonSelected;
        }

        protected override void OnDisabled()
        {
            if (Button == null) return;
            Button.Deselected -= OnButtonDeselected;
            Button.Pressed -= OnButtonPressed;
            Button.Released -= OnButtonReleased;
            Button.Selected -= OnButtonSelected;
        }

        protected override void OnDestroyed()
        {
            Button = null;
            VUIInitializer.ConfigurationUpdated -= OnConfigurationUpdated;
        }

        public virtual void OnButtonDeselected(IVUIButton button) { }
        public virtual void OnButtonPressed(IVUIButton button) { }
        public virtual void OnButtonReleased(IVUIButton button) { }
        public virtual void OnButtonSelected(IVUIButton button) { }
        public virtual void OnConfigurationUpdated(VorelUIConfiguration? config) { }
    }
}

namespace Vorel.UI.ButtonEffects
{
    [Record]
    public sealed class SerializeableKeyValuePair
    {
        [Stored] public string _key = "", _value = "";
        public string Key { get => _key; set => _key = value; }
        public string Value { get => _value; set => _value = value; }
    }

    /// Leads to another screen.
    public class FlowButtonEffect : VUIButtonEffect
    {
        [Stored] public string? _action = "";
        [Stored] public SerializeableKeyValuePair[]? Parameters;

        public string? Action { get => _action; set => _action = value; }

        public override void OnConfigurationUpdated(VorelUIConfiguration? config)
        {
            base.OnConfigurationUpdated(config);
            if (config != null && config.ButtonEffectsSettings.TryGetValue(ConfigID, out var settings) && !string.IsNullOrEmpty(settings.FlowAction)) _action = settings.FlowAction;
        }

        public override void OnButtonReleased(IVUIButton button) => TriggerFlowAction(_action, Parameters);

        public static void TriggerFlowAction(string? action, SerializeableKeyValuePair[]? parameters)
        {
            if (string.IsNullOrEmpty(action)) return;
            var table = ToDictionary(parameters);
            if (!FlowManager.IsInstanceNull) FlowManager.Instance.TriggerAction(action, table);
        }

        public static FlowParameters? ToDictionary(SerializeableKeyValuePair[]? parameters)
        {
            if (parameters is not { Length: > 0 }) return null;
            FlowParameters all = [];
            foreach (var it in parameters) all.Add(it.Key, it.Value);
            return all;
        }
    }

    /// Smaller while it is pressed.
    public class ScaleButtonEffect : VUIButtonEffect
    {
        [Stored] public Node? TransformToAffect;
        [Stored] public Vector3 _downScale = Vector3.One;
        [Stored] public bool _useScaleByFactor;
        [Stored] public float _scaleByFactor = 1;
        [Stored] public Vector3 _initialScale = Vector3.One;

        protected override void OnCreated()
        {
            base.OnCreated();
            if (TransformToAffect == null) TransformToAffect = Node;
            _initialScale = TransformToAffect.LocalScale;
            if (_useScaleByFactor) _downScale = _initialScale * _scaleByFactor;
        }

        void Scale(Vector3 scale) { if (TransformToAffect != null) TransformToAffect.LocalScale = scale; }

        public override void OnButtonPressed(IVUIButton button) => Scale(_downScale);
        public override void OnButtonReleased(IVUIButton button) => Scale(_initialScale);
        public override void OnButtonSelected(IVUIButton button) => Scale(_initialScale);
        public override void OnButtonDeselected(IVUIButton button) => Scale(_initialScale);
    }

    public class SoundButtonEffect : VUIButtonEffect
    {
        [Stored] public Sound? _pressedSoundEffect, _releasedSoundEffect;

        public Sound? PressedSoundEffect { get => _pressedSoundEffect; set => _pressedSoundEffect = value; }
        public Sound? ReleasedSoundEffect { get => _releasedSoundEffect; set => _releasedSoundEffect = value; }

        static void Play(Sound? sound) { if (sound != null) AudioManager.Instance.PlayUISFX(sound, true); }

        public override void OnButtonPressed(IVUIButton button) => Play(_pressedSoundEffect);
        public override void OnButtonReleased(IVUIButton button) => Play(_releasedSoundEffect);
    }

    /// Counts what is done with a button.
    public class TelemetryButtonEffect : VUIButtonEffect
    {
        public static class EventTypeNames
        {
            public const string Pressed = "Tapped", Released = "Released", Selected = "Selected", Deselected = "Deselected";
        }

        public static class EventParameters
        {
            public const string Toggled = "Toggled";
        }

        public const string StateDelimiter = "_";

        [Stored] public string _eventName = "";
        [Stored] public bool _logDeselectedEvent, _logPressedEvent, _logReleasedEvent, _logSelectedEvent, _ignoreWhitelist = true;
        readonly Dictionary<string, string> _parameters = [];

        public Dictionary<string, string> Parameters => _parameters;

        public override void OnButtonDeselected(IVUIButton button)
        {
            base.OnButtonDeselected(button);
            if (_logDeselectedEvent) LogEvent(EventTypeNames.Deselected);
        }

        public override void OnButtonPressed(IVUIButton button)
        {
            base.OnButtonPressed(button);
            if (_logPressedEvent) LogEvent(EventTypeNames.Pressed);
        }

        public override void OnButtonReleased(IVUIButton button)
        {
            base.OnButtonReleased(button);
            if (_logReleasedEvent) LogEvent(EventTypeNames.Released);
        }

        public override void OnButtonSelected(IVUIButton button)
        {
            base.OnButtonSelected(button);
            if (_logSelectedEvent) LogEvent(EventTypeNames.Selected);
        }

        public void LogEvent(string eventTypeName)
        {
            if (string.IsNullOrEmpty(eventTypeName)) return;
            // the switch turns only once the click is complete
            if (Button is VUIToggle toggle) _parameters[EventParameters.Toggled] = toggle.IsOn ? bool.FalseString : bool.TrueString;
            LogEvent(FormatEventName(_eventName, eventTypeName), _parameters, _ignoreWhitelist);
        }

        public static void LogEvent(string eventName, Dictionary<string, string> eventParameters, bool ignoreWhitelist)
        {
            if (!string.IsNullOrEmpty(eventName)) VorelTelemetry.LogEvent(eventName, eventParameters, ignoreWhitelist);
        }

        public static string FormatEventName(string eventName, string eventType) => eventName + StateDelimiter + eventType;
    }
}

namespace Vorel.UI.Branding
{
    /// Shows the maker's picture in the maker's own builds.
    public class VorelGamesImage : Component
    {
        [Stored] public VUIImage? _image;
        [Stored] public Texture? _texture;

        protected override void OnCreated()
        {
            if (Utilities.BuildInfo.IsVorelGames && _image != null) _image.SetTexture(_texture);
        }
    }
}
