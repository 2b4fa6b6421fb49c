using System.Net.Security;
using System.Security.Cryptography.X509Certificates;
using Vorel.Utilities;
using Vorel.VorelNetwork;

namespace Vorel.Downloads
{
    /// <summary>The system's own check decides; nothing here loosens it.</summary>
    public sealed class VorelCertificateHandler
    {
        public bool ValidateCertificate(SslPolicyErrors errors, X509Certificate2? certificate) => certificate != null && errors == SslPolicyErrors.None;
    }
}

namespace Vorel.Downloads.Requests
{
    /// <summary>Fetches one picture, or takes the file that is there already.</summary>
    public sealed class CachedDownloadRequest
    {
        public const double MinDownloadTime = 1;
        const int Kilobyte = 1024;

        readonly DurationTracker _downloadDurationTracker = new(), _responseDurationTracker = new();
        WebRequest? _currentProcessingRequest;

        public CachedDownloadRequest(string uri, string? cachePath = null)
        {
            ArgumentNullException.ThrowIfNull(uri);
            RemoteUri = new(uri);
            LocalUri = ToLocalUri(cachePath ?? CacheFolder, RemoteUri);
            IsNamed = LocalUri.LocalPath != Path.GetFullPath(cachePath ?? CacheFolder);
        }

        /// <summary>Addresses are given by others: below this folder lies nothing that a picture could spoil.</summary>
        public static string CacheFolder => Path.Join(Host.DataFolder, "pictures");

        public event Action<CachedDownloadRequest>? Completed, Failed;

        bool IsNamed { get; }                            // the address names a file and no folder, or way out of one

        public Uri LocalUri { get; }
        public Uri RemoteUri { get; }
        public string Error { get; private set; } = "";
        public bool IsIsHttpError { get; private set; }
        public bool IsNetworkError { get; private set; }
        public long ResponseCode { get; private set; } = -1;
        public byte[]? DownloadedBytes { get; internal set; }
        public ulong KBsDownloaded { get; private set; }
        public double DataTransferSpeed { get; private set; }
        public bool LoadedFromCache { get; private set; }
        public double ResponseTime { get; private set; }
        public string SeverInfo { get; private set; } = "NA";
        public double DownloadTime { get; private set; }

        /// <summary>Named after the address's path alone. The address is given by others: a path that leads out of the folder is refused.</summary>
        public static Uri ToLocalUri(string cachePath, Uri remoteUri)
        {
            ArgumentNullException.ThrowIfNull(cachePath);
            ArgumentNullException.ThrowIfNull(remoteUri);
            string root = Path.GetFullPath(cachePath), path = Uri.UnescapeDataString(remoteUri.AbsolutePath).Replace('\\', '/').TrimStart('/');
            string whole = Path.GetFullPath(Path.Join(root, path));
            return new(whole.StartsWith(Path.TrimEndingDirectorySeparator(root) + Path.DirectorySeparatorChar, StringComparison.Ordinal) && !path.Contains(':')
                ? whole : root);
        }

        public void Send()
        {
            if (!IsNamed) Fail("The address names no file of this cache");
            else if (HouseNetwork.BuiltInPicture(RemoteUri) != null || File.Exists(LocalUri.LocalPath) && IsShowable(File.ReadAllBytes(LocalUri.LocalPath)))
            {
                LoadedFromCache = true;
                Completed?.Invoke(this);
            }
            else if (HouseNetwork.MayAsk(RemoteUri.AbsoluteUri)) DownloadResource();
            else Fail("The settings name no host");
        }

        void Fail(string error)
        {
            (Error, IsNetworkError) = (error, true);
            Failed?.Invoke(this);
        }

        // What is kept is never asked for again: the page of a hotel's network must not stay as a game's picture.
        static bool IsShowable(byte[] file)
        {
            if (file.Length > 8 && file.AsSpan(4, 4).SequenceEqual("ftyp"u8)) return true;
            var picture = new Texture(1, 1);
            bool isOne = picture.Decode(file);
            EngineObject.Destroy(picture);
            return isOne;
        }

        void DownloadResource()
        {
            var request = _currentProcessingRequest = new("GET", RemoteUri.AbsoluteUri);
            _downloadDurationTracker.BeginInMilliseconds();
            _responseDurationTracker.BeginInMilliseconds();
            request.Send().Done += OnDownloadResourceCompleted;
            UpdateRunner.UpdateCallback += ProgressTracker;
        }

        void ProgressTracker()
        {
            if (_currentProcessingRequest is not { Received: > 0 }) return;
            ResponseTime = Math.Truncate(_responseDurationTracker.EndInMilliseconds());
            UpdateRunner.UpdateCallback -= ProgressTracker;
        }

        void OnDownloadResourceCompleted()
        {
            UpdateRunner.UpdateCallback -= ProgressTracker;
            var request = _currentProcessingRequest!;
            (Error, ResponseCode) = (request.Error, request.Code);
            (IsIsHttpError, IsNetworkError) = (request.Result == WebResult.Refused, request.Result is WebResult.NoConnection or WebResult.BadData);
            if (IsIsHttpError || IsNetworkError)
            {
                Failed?.Invoke(this);
                return;
            }
            if (!IsShowable(request.Data))
            {
                Fail("This is neither a picture nor a film");
                return;
            }
            KBsDownloaded = (ulong)request.Data.Length / Kilobyte;
            DownloadTime = _downloadDurationTracker.EndInMilliseconds() is > 0 and var time ? time : MinDownloadTime;
            DataTransferSpeed = Math.Truncate(KBsDownloaded / (DownloadTime / 1000));
            SeverInfo = request.Header("Server") ?? SeverInfo;
            DownloadedBytes = request.Data;
            Completed?.Invoke(this);
        }
    }
}
