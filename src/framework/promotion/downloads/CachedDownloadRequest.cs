using System.Net.Security;
using System.Security.Cryptography.X509Certificates;
using Vorel.Utilities;
using Vorel.VorelNetwork;

namespace Vorel.Downloads
{
    /// <summary>Relies on the system's own validation and never relaxes it.</summary>
    public sealed class VorelCertificateHandler
    {
        public bool ValidateCertificate(SslPolicyErrors errors, X509Certificate2? certificate) => certificate != null && errors == SslPolicyErrors.None;
    }
}

namespace Vorel.Downloads.Requests
{
    /// <summary>Downloads one image, or uses the cached file.</summary>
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
            HasFileName = LocalUri.LocalPath != Path.GetFullPath(cachePath ?? CacheFolder);
        }

        /// <summary>URLs come from outside, so this folder holds nothing that a downloaded image could overwrite.</summary>
        public static string CacheFolder => Path.Join(Host.DataFolder, "pictures");

        public event Action<CachedDownloadRequest>? Completed, Failed;

        bool HasFileName { get; }                        // false if the URL names a folder or a path outside the cache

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

        /// <summary>Derives the file name from the URL's path alone. Returns the folder itself if the path leaves it: URLs come from outside.</summary>
        public static Uri ToLocalUri(string cachePath, Uri remoteUri)
        {
            ArgumentNullException.ThrowIfNull(cachePath);
            ArgumentNullException.ThrowIfNull(remoteUri);
            string root = Path.GetFullPath(cachePath), path = Uri.UnescapeDataString(remoteUri.AbsolutePath).Replace('\\', '/').TrimStart('/');
            string fullPath = Path.GetFullPath(Path.Join(root, path));
            return new(fullPath.StartsWith(Path.TrimEndingDirectorySeparator(root) + Path.DirectorySeparatorChar, StringComparison.Ordinal) && !path.Contains(':')
                ? fullPath : root);
        }

        public void Send()
        {
            if (!HasFileName) Fail("The URL does not refer to a file in this cache");
            else if (HouseNetwork.GetBuiltInTexture(RemoteUri) != null || File.Exists(LocalUri.LocalPath) && IsValidMedia(File.ReadAllBytes(LocalUri.LocalPath)))
            {
                LoadedFromCache = true;
                Completed?.Invoke(this);
            }
            else if (HouseNetwork.IsRemote(RemoteUri.AbsoluteUri)) DownloadResource();
            else Fail("No host is configured");
        }

        void Fail(string error)
        {
            (Error, IsNetworkError) = (error, true);
            Failed?.Invoke(this);
        }

        // Cached files are never requested again, so the login page of a hotel Wi-Fi must not be stored as an image.
        static bool IsValidMedia(byte[] file)
        {
            if (file.Length > 8 && file.AsSpan(4, 4).SequenceEqual("ftyp"u8)) return true;
            if (file is [0x89, ..] && file.AsSpan().LastIndexOf("IEND"u8) < 0) return false;        // a PNG without its end would be half blank
            var texture = new Texture(1, 1);
            bool isImage = texture.Decode(file);
            EngineObject.Destroy(texture);
            return isImage;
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
            (Error, ResponseCode) = (request.Error, request.StatusCode);
            (IsIsHttpError, IsNetworkError) = (request.Result == WebResult.HttpError, request.Result is WebResult.NoConnection or WebResult.BadData);
            if (IsIsHttpError || IsNetworkError)
            {
                Failed?.Invoke(this);
                return;
            }
            if (!IsValidMedia(request.Data))
            {
                Fail("The file is neither an image nor a video");
                return;
            }
            KBsDownloaded = (ulong)request.Data.Length / Kilobyte;
            DownloadTime = _downloadDurationTracker.EndInMilliseconds() is > 0 and var time ? time : MinDownloadTime;
            DataTransferSpeed = Math.Truncate(KBsDownloaded / (DownloadTime / 1000));
            SeverInfo = request.GetResponseHeader("Server") ?? SeverInfo;
            DownloadedBytes = request.Data;
            Completed?.Invoke(this);
        }
    }
}
