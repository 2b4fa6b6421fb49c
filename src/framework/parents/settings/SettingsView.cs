using Vorel.Cameras;
using Vorel.Settings.Configurations;
using Vorel.Settings.Initialization;
using Vorel.Settings.Views.Sections;
using Vorel.UI.Views;

namespace Vorel.Settings
{
    public interface ISettingsConfigurable
    {
        SettingsConfiguration? Configuration { set; }
    }
}

namespace Vorel.Settings.Views
{
    /// <summary>The parents' page. While it is open, only the UI is drawn.</summary>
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
            _sections = Node.FindAll<SettingsSection>(includeInactive: true);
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
            foreach (var it in Node.FindAll<ISettingsConfigurable>(includeInactive: true)) it.Configuration = configuration;
        }

        // A template named "Row03..." becomes row 3, and the rows after it are renumbered. Others go near the end.
        void PlaceCustomButtons(List<Node> templates)
        {
            foreach (var earlier in customButtons) DestroyNow(earlier);
            customButtons.Clear();
            if (_content == null) return;
            foreach (var template in templates)
            {
                if (template == null) continue;
                var row = Copy(template);
                customButtons.Add(row);
                row.SetParent(_content, keepWorld: false);
                row.LocalScale = Vector3.One;
                if (!int.TryParse(row.Name.AsSpan(3, 2), out int index))
                {
                    row.SiblingIndex = _content.Children.Length - 2;
                    continue;
                }
                row.SiblingIndex = index;
                var rows = _content.Children;
                for (int i = index + 1; i < rows.Length; i++) rows[i].Name = $"Row{i:00}";
            }
        }

        void UpdateSections()
        {
            foreach (var section in _sections) section.UpdateEnabledStatus();
        }

        static void SetCamerasEnabled(bool isEnabled)
        {
            if (CameraManager.Current is not { } cameras) return;
            foreach (string key in cameras.RegisteredKeys)
                if (!s_ignoredCameras.Contains(key) && cameras[key] is { } camera) camera.Enabled = isEnabled;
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
            // the base call may already open the next screen
            SetCamerasEnabled(true);
            SettingsInitializer.ConfigurationUpdated -= OnConfigurationUpdated;
            base.OnViewClosed();
        }
    }
}
