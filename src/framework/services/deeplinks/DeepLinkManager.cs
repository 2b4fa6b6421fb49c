using System.Collections;
using Vorel.Json;
using Vorel.Patterns.Singleton;

namespace Vorel.DeepLinks
{
    /// Receives the links with which the program was opened.
    public class DeepLinkManager : SingletonComponent<DeepLinkManager>
    {
        const string UrlKey = "url";

        bool _isInitialized;

        protected override void Initialize()
        {
            base.Initialize();
            if (_isInitialized) return;
            _isInitialized = true;
            Interop.NativeApp.SetListener(this);
        }

        public void OpenUri(string? text) => OnOpenUrl(text);

        /// The link, or a JSON object that holds it.
        public void OnOpenUrl(string? text)
        {
            if (string.IsNullOrEmpty(text)) return;
            if (text.TrimStart().StartsWith('{') && VorelJson.JSONDecode(text) is Hashtable table && table.ContainsKey(UrlKey)) text = table[UrlKey]?.ToString();
            DeepLinkHandler.HandleUri(text);
        }
    }
}

namespace Vorel.DeepLinks.Interop
{
    /// Whoever started the program with a link hands it in here; the last listener's node is told.
    public static class NativeApp
    {
        static string? s_listener;
        static NativeApp() => Statics.OnReset(() => s_listener = null);

        public static void SetListener(Component component)
        {
            ArgumentNullException.ThrowIfNull(component);
            s_listener = component.Node.Name;
        }

        public static void Open(string link)
        {
            if (s_listener is { } listener) Messages.Post(() => Messages.Send(listener, nameof(DeepLinkManager.OnOpenUrl), link));
        }
    }
}
