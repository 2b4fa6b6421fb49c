using Engine.Canvases;
using Vorel.Cameras;
using Vorel.Core;
using Vorel.Hardware.Devices;
using Vorel.Hardware.Services;
using Vorel.Platforms.Applications;
using Vorel.Settings.Configurations;
using Vorel.Settings.Initialization;
using Vorel.Settings.Views.Sections;
using Vorel.UI;
using Vorel.UI.ButtonEffects;
using Vorel.UI.Views;

namespace Vorel.Settings
{
    /// Takes what the settings say.
    public interface ISettingsConfigurable
    {
        SettingsConfiguration? Configuration { set; }
    }
}

namespace Vorel.Settings.Views
{
    /// The page for parents. While it is open, only the interface is drawn.
    public class SettingsView : VUIView
    {
        static readonly string[] s_ignoredCameras = ["GUICamera"];

        [Stored] public Node? _content;
        SettingsConfiguration? _configuration;
        SettingsSection[] _sections = [];
        readonly List<Node> customButtons = [];

        public override void OnViewLoaded(Vorel.Flow.FlowParameters? parameters)
        {
            base.OnViewLoaded(parameters);
            SettingsInitializer.ConfigurationUpdated += OnConfigurationUpdated;
            OnConfigurationUpdated(SettingsInitializer.Configuration);
            _sections = Node.All<SettingsSection>(inactive: true);
            UpdateSections();
        }

        void OnConfigurationUpdated(SettingsConfiguration? configuration)
        {
            if (configuration == null) return;
            SetConfiguration(configuration);
            SetStyle(Style);
        }

        public void SetConfiguration(SettingsConfiguration configuration)
        {
            _configuration = configuration;
            PlaceCustomButtons(configuration.CustomButtons);
            foreach (var it in Node.All<ISettingsConfigurable>(inactive: true)) it.Configuration = configuration;
        }

        /// "Row03..." says the place; the rows after it are numbered anew.
        void PlaceCustomButtons(List<Node> templates)
        {
            foreach (var earlier in customButtons) Destroy(earlier);
            customButtons.Clear();
            if (_content == null) return;
            foreach (var template in templates)
            {
                if (template == null) continue;
                var row = Copy(template);
                customButtons.Add(row);
                row.SetParent(_content, keepWorld: false);
                row.LocalScale = System.Numerics.Vector3.One;
                if (!int.TryParse(row.Name.AsSpan(3, 2), out int place))
                {
                    row.SiblingIndex = _content.Children.Length - 2;
                    continue;
                }
                row.SiblingIndex = place;
                var rows = _content.Children;
                for (int i = place + 1; i < rows.Length; i++) rows[i].Name = $"Row{i:00}";
            }
        }

        void UpdateSections()
        {
            foreach (var section in _sections) section.UpdateEnabledStatus();
        }

        static void SetCamerasEnabled(bool isEnabled)
        {
            if (CameraManager.IsInstanceNull) return;
            foreach (string key in CameraManager.Instance.RegisteredKeys)
                if (!s_ignoredCameras.Contains(key) && CameraManager.Instance[key] is { } camera) camera.Enabled = isEnabled;
        }

        protected override void OnViewOpened()
        {
            base.OnViewOpened();
            SetCamerasEnabled(false);
        }

        protected override void OnFocusGain()
        {
            base.OnFocusGain();
            UpdateSections();
        }

        protected override void OnViewClosed()
        {
            // the next screen may open inside the base's call
            SetCamerasEnabled(true);
            SettingsInitializer.ConfigurationUpdated -= OnConfigurationUpdated;
            base.OnViewClosed();
        }
    }

    public class SettingsHeader : Component, IVUIStylable<VUIStyleResource>, ISettingsConfigurable
    {
        [Stored] public VUIImage? _background;
        [Stored] public VUIText? _title;
        [Stored] public string _landscapeKey = "SETTINGS_TITLE_LABEL", _portraitKey = "SETTINGS_TITLE_LABEL_PORTRAIT";
        [Stored] public FlowButtonEffect? _homeButton;

        public VUIStyleResource? Style
        {
            set
            {
                if (value == null) return;
                if (_background != null) _background.Color = value.NeutralColor;
                if (_title != null) _title.Color = value.PrimaryColor;
            }
        }

        public SettingsConfiguration? Configuration { set { if (value != null && _homeButton != null) _homeButton.Action = value.HomeButtonFlowAction; } }

        protected override void OnCreated()
        {
            bool isUpright = CoreServices.Get<IHardwareService>()?.GetDevice<IDisplay>(0) is { } display && display.Resolution.width < display.Resolution.height;
            string key = isUpright ? _portraitKey : _landscapeKey;
            if (_title != null && key != "") _title.LocalizationKey = key;
        }
    }

    public class SettingsVersionText : Component
    {
        [Stored] public VUIText? _text;

        protected override void OnCreated()
        {
            if (_text == null) return;
            var game = CoreServices.Get<IApplicationService>();
            _text.SetValue(string.IsNullOrWhiteSpace(game?.Version) || string.IsNullOrWhiteSpace(game.Revision) ? "dev" : $"{game.Version} {game.Revision}");
        }
    }

    /// Makes room for a notch where there is one: not here.
    public class SettingsNotchDodger : Component
    {
        [Stored] public Row? _layout;

        protected override void OnCreated() => Destroy(this);
    }
}
