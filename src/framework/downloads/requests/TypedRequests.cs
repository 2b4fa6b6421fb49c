// A request class for each file type, and the factory that selects one by extension.
using System.Reflection;
using Vorel.Addressables;
using Vorel.Downloads.FileIO;
using Vorel.Downloads.Utilities;

namespace Vorel.Downloads
{
    [AttributeUsage(AttributeTargets.Class)]
    public sealed class AssetRequestAttribute(params string[] supportedExtensions) : Attribute
    {
        public IReadOnlyList<string> SupportedExtensions { get; } = supportedExtensions;
    }
}

namespace Vorel.Downloads.Requests
{
    public static class RequestFactory
    {
        sealed record RequestHandler(IReadOnlyList<string> Extensions, AssetDownloadRequest Instance);

        static readonly Type[] s_constructorArgs = [typeof(string)];
        const BindingFlags s_constructorBindingFlags = BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic;
        static readonly List<RequestHandler> s_requestHandlers = [];

        static RequestFactory()
        {
            foreach (var type in (Type[])[typeof(TextDownloadRequest), typeof(TextureDownloadRequest), typeof(AudioDownloadRequest),
                typeof(VideoDownloadRequest), typeof(BundleDownloadRequest), typeof(ManifestRequest)])
                Register(type);
        }

        public static void Register(Type type)
        {
            if (type.IsAbstract || type.GetCustomAttribute<AssetRequestAttribute>() is not { SupportedExtensions.Count: > 0 } attribute) return;
            if (type.GetConstructor(s_constructorBindingFlags, s_constructorArgs)?.Invoke(["[COPY INSTANCE]"]) is AssetDownloadRequest prototype)
                s_requestHandlers.Add(new(attribute.SupportedExtensions, prototype));
            else Log.Error($"Unable to create instance of request of type '{type.FullName}'. It does not have a constructor that takes one string as an argument");
        }

        public static bool IsSupported(string relativePath) => s_requestHandlers.Exists(it => it.Extensions.Contains(Path.GetExtension(relativePath)));

        public static AssetDownloadRequest CreateRequest(string relativePath)
        {
            string extension = Path.GetExtension(relativePath);
            if (string.IsNullOrEmpty(extension)) throw new InvalidOperationException("There is no extension on the relative path " + relativePath);
            return s_requestHandlers.Find(it => it.Extensions.Contains(extension))?.Instance.Clone(relativePath)
                ?? throw new NotSupportedException($"Unsupported extension '{extension}'. Can't create request for type");
        }

        public static T CreateRequest<T>(string relativePath) where T : AssetDownloadRequest => (T)CreateRequest(relativePath);
    }

    [AssetRequest(FileExtensions.TXT, FileExtensions.XML, FileExtensions.YAML, FileExtensions.JSON)]
    public class TextDownloadRequest(string relativePath) : AssetDownloadRequest<string>(relativePath)
    {
        public override AssetDownloadRequest Clone(string relativePath) => new TextDownloadRequest(relativePath);

        public override string GetRequestContents()
        {
            if (!IsComplete) throw new InvalidOperationException("The request has not finished downloading; cannot get text from " + RelativePath);
            if (Files.PersistentAssets.Exists(RelativePath)) return Files.PersistentAssets.ReadAllText(RelativePath) ?? "";
            return Files.StreamingAssets.Exists(RelativePath) ? Files.StreamingAssets.ReadAllText(RelativePath) ?? "" : "";
        }
    }

    /// <summary>With a fallback texture, only a cancellation makes it fail.</summary>
    [AssetRequest(FileExtensions.PNG, FileExtensions.TGA, FileExtensions.GIF, FileExtensions.JPEG, FileExtensions.JPG)]
    public class TextureDownloadRequest(string relativePath) : AssetDownloadRequest<Texture>(relativePath)
    {
        public const int MinTextureHeight = 1, MinTextureWidth = 1;
        static readonly byte[] s_jpgFileSignature = [0xFF, 0xD8, 0xFF, 0xE0], s_pngFileSignature = [0x89, 0x50, 0x4E, 0x47];

        Texture? _loadedTexture;
        bool _primaryTextureSuccssful;

        public override AssetDownloadRequest Clone(string relativePath) => new TextureDownloadRequest(relativePath);
        public void SetFallbackTexture(Texture? texture) => _loadedTexture = texture;

        public override Texture? GetRequestContents()
        {
            if (_primaryTextureSuccssful) LoadFromDisk();
            return _loadedTexture;
        }

        void LoadFromDisk()
        {
            if (Files.PersistentAssets.Exists(RelativePath))
            {
                if (Decode(Files.PersistentAssets.ReadAllBytes(RelativePath)) is { } texture) _loadedTexture = texture;
                else DeletePersistentDataFile();
            }
            else if (Files.StreamingAssets.Exists(RelativePath) && Decode(Files.StreamingAssets.ReadAllBytes(RelativePath)) is { } texture)
                _loadedTexture = texture;
        }

        static Texture? Decode(byte[]? data)
        {
            if (!StartsWithSequence(data, s_jpgFileSignature) && !StartsWithSequence(data, s_pngFileSignature)) return null;
            Texture texture = new(1, 1);
            return texture.Decode(data!) && texture.Width > MinTextureWidth && texture.Height > MinTextureHeight ? texture : null;
        }

        public override void OnFail(FailReason reason)
        {
            if (_loadedTexture == null || reason == FailReason.Cancelled)
            {
                base.OnFail(reason);
                return;
            }
            (Progress, IsDownloading) = (DownloadProgress.Max, false);
            OnSuccess();
        }

        public override void OnSuccess()
        {
            _primaryTextureSuccssful = true;
            if (_loadedTexture is { } texture) texture.Repeats = false;
            base.OnSuccess();
        }

        public override void OnComplete()
        {
            base.OnComplete();
            _loadedTexture = null;
        }
    }

    [AssetRequest(FileExtensions.MP3)]
    public class AudioDownloadRequest(string relativePath) : AssetDownloadRequest<Sound>(relativePath)
    {
        public override AssetDownloadRequest Clone(string relativePath) => new AudioDownloadRequest(relativePath);

        public override Sound? GetRequestContents()
        {
            if (!IsComplete) throw new InvalidOperationException("The request has not finished downloading; cannot get Audio Clip from " + RelativePath);
            if (!Files.PersistentAssets.Exists(RelativePath))
                throw new InvalidOperationException("The file does not exist on disk; cannot get Audio Clip from " + RelativePath);
            throw new NotImplementedException("Loading an audio clip from disk has not been implemented yet.");
        }
    }

    [AssetRequest(FileExtensions.MP4)]
    public class VideoDownloadRequest(string relativePath) : AssetDownloadRequest<Video>(relativePath)
    {
        public override AssetDownloadRequest Clone(string relativePath) => new VideoDownloadRequest(relativePath);

        public override Video? GetRequestContents()
        {
            if (!IsComplete) throw new InvalidOperationException("The request has not finished downloading; cannot get Moview Texture from " + RelativePath);
            if (!Files.PersistentAssets.Exists(RelativePath))
                throw new InvalidOperationException("The file does not exist on disk; cannot get Movie Texture from " + RelativePath);
            throw new NotImplementedException("Loading an video from disk has not been implemented yet.");
        }
    }

    /// <summary>Bundles are stored in one folder per platform.</summary>
    [AssetRequest(FileExtensions.AssetBundle)]
    public class BundleDownloadRequest(string relativePath)
        : AssetDownloadRequest<AssetBundle>(AssetLocator.GetBundlePath(relativePath), relativePath.GetHashCode(StringComparison.Ordinal))
    {
        public override AssetDownloadRequest Clone(string relativePath) => new BundleDownloadRequest(relativePath);
        public override AssetBundle? GetRequestContents() => Files.GetLocalPath(RelativePath) is { Length: > 0 } path ? AssetBundle.LoadFromFile(path) : null;
    }
}
