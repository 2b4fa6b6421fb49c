using System.Text;
using Vorel.Downloads.Manifest;

namespace Vorel.Downloads;

public delegate void DownloaderHandlerMoveDelegate(string sourcePath, string destinationPath);

/// <summary>Streams a response into a temporary file, and resumes an interrupted transfer.</summary>
public class AssetDownloadHandler : IWebSink, IDisposable
{
    public const string XmlHeader = "<?xml", ErrorTag = "<Error>", WorkingDirectory = "Temp";
    const long MinFreeSpace = 64 << 20;                                                   // bytes kept free for saved games

    BinaryWriter? _binaryWriter;
    bool _isFileStreamOpen, _requestAborted, _receivedContentLength, _isComplete;
    float _startTime;
    long _contentLength, _previousBytesReceived, _bytesReceived;
    readonly string _workingPath, _completedPath, workingFolder;
    readonly DownloaderHandlerMoveDelegate? _moveDelegate;
    WebRequest? request;

    public AssetDownloadHandler(string persistentDirectory, string relativePath, DownloaderHandlerMoveDelegate? moveDelegate)
    {
        workingFolder = Path.Join(persistentDirectory, WorkingDirectory);
        _workingPath = Path.Join(workingFolder, relativePath);
        _completedPath = Path.Join(persistentDirectory, relativePath);
        _moveDelegate = moveDelegate;
    }

    public string CompletedPath => _completedPath;
    public string WorkingPath => _workingPath;
    public long BytesReceived => _bytesReceived;
    public bool ReceivedContentLength => _receivedContentLength;
    public float ElapsedTime => Time.Now - _startTime;
    public float EstimatedSpeed => GetEstimatedSpeed();
    public float GetEstimatedSpeed() => _receivedContentLength ? _bytesReceived / (Math.Max(ElapsedTime, 1e-3f) * 1024) : 0;

    internal bool IsResumed => _previousBytesReceived > 0;
    internal bool IsDiskFull { get; private set; }
    internal bool IsComplete => _isComplete;
    bool HasContent => request == null || request.StatusCode is 200 or 206 or 0;

    /// <summary>Requests only the rest if an earlier run left part of a known file.</summary>
    public bool PopulateRequestHeader(WebRequest webRequest)
    {
        request = webRequest;
        if (!File.Exists(_workingPath)) return false;
        string relativePath = GetRelativePath(_workingPath);
        if (ManifestManager.LocalManifest?.Contains(relativePath) == true && new FileInfo(_workingPath).Length is > 0 and var length)
        {
            _previousBytesReceived = length;
            webRequest.Headers["Range"] = $"bytes={length}-";
            return true;
        }
        DeletePartialFile();
        return false;
    }

    public string GetRelativePath(string absolutePath) => absolutePath.Replace(workingFolder, "", StringComparison.Ordinal).TrimStart('/', '\\');

    internal void DeletePartialFile()
    {
        CloseWriter();
        _previousBytesReceived = 0;
        if (File.Exists(_workingPath)) File.Delete(_workingPath);
    }

    public void ReceiveContentLengthHeader(ulong contentLength) => OnReceiveContentLength((long)contentLength);

    public void OnReceiveContentLength(long contentLength)
    {
        (_contentLength, _receivedContentLength, _startTime) = (contentLength, true, Time.Now);
        if (IsResumed && request is { StatusCode: 200 }) DeletePartialFile();             // the server sends the whole file again
    }

    public bool ReceiveData(byte[] data, int count)
    {
        if (_requestAborted) return false;
        if (IsResumed && request is { StatusCode: 200 }) DeletePartialFile();
        try
        {
            if (HasContent && !IsErrorDocument(data, count))
            {
                if (Requests.AssetDownloadRequest.GetAvailableFreeSpace() < MinFreeSpace) throw new IOException("the disk is nearly full");
                if (!_isFileStreamOpen) OpenFileStream();
                _binaryWriter!.Write(data, 0, count);
            }
        }
        catch (Exception error) when (FileErrors.Is(error))
        {
            OnWriteError(error);
            return false;
        }
        _bytesReceived += count;
        return true;
    }

    void OnWriteError(Exception error)
    {
        Log.Warning($"Cannot write the download: {error.Message}");
        IsDiskFull = true;
    }

    static bool IsErrorDocument(byte[] data, int count) =>
        data.AsSpan(0, count).StartsWith(Encoding.UTF8.GetBytes(XmlHeader)) && data.AsSpan(0, count).IndexOf(Encoding.UTF8.GetBytes(ErrorTag)) >= 0;

    public void OpenFileStream()
    {
        CreateContainingPath(_workingPath);
        // without a buffer, closing it cannot fail on a full disk
        _binaryWriter = new(new FileStream(_workingPath, FileMode.Append, FileAccess.Write, FileShare.Read, bufferSize: 0));
        _isFileStreamOpen = true;
    }

    public static void CreateContainingPath(string path) => Directory.CreateDirectory(Path.GetDirectoryName(path)!);

    void CloseWriter()
    {
        _binaryWriter?.Dispose();
        (_binaryWriter, _isFileStreamOpen) = (null, false);
    }

    /// <summary>The body of an error response never becomes a file.</summary>
    public void CompleteContent()
    {
        try
        {
            if (HasContent && !_isFileStreamOpen && !File.Exists(_workingPath) && _bytesReceived == 0) OpenFileStream();  // an empty response still creates a file
            CloseWriter();
            _isComplete = true;
            if (HasContent && File.Exists(_workingPath)) _moveDelegate?.Invoke(_workingPath, _completedPath);
        }
        catch (Exception error) when (FileErrors.Is(error)) { OnWriteError(error); }
    }

    public byte[]? GetData() => _isComplete && File.Exists(_completedPath) ? File.ReadAllBytes(_completedPath) : null;

    public float GetProgress()
    {
        long totalLength = _contentLength + _previousBytesReceived;
        return _bytesReceived == 0 || totalLength <= 0 ? 0 : Math.Min(1, (_bytesReceived + _previousBytesReceived) / (float)totalLength);
    }

    public void Abort()
    {
        CloseWriter();
        _requestAborted = true;
    }

    public void Dispose()
    {
        CloseWriter();
        GC.SuppressFinalize(this);
    }

    void IWebSink.SetLength(long bytes) => OnReceiveContentLength(bytes);
    bool IWebSink.Write(byte[] data, int count) => ReceiveData(data, count);
    void IWebSink.Complete() => CompleteContent();
}
