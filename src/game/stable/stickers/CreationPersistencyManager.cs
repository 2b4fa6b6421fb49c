using System.Collections;
using System.Globalization;

namespace Vorel.Gameplay.Stickers;

/// <summary>Twelve save slots for finished stages. Later ones move up when one is deleted.</summary>
public class CreationPersistencyManager : Component
{
    public const int MaximumCreations = 12, CreationBackgroundHeight = 768;
    public const float CreationBackgroundWidthRatio = 1.3333f, CreationThumbnailFactor = 0.25f;
    public const string CreationXMLFilename = "CreationXML", CreationThumbnailFilename = "CreationThumbnail", CreationBackgroundFilename = "CreationBackground";
    const string Folder = "StickerGame/Creations", Xml = ".xml", Png = ".png";

    public static string CreationDirectoryPath { get; private set; } = Folder;
    static string s_creationRealDirectoryPath = "";
    static bool s_isInitialized;
    static CreationPersistencyManager() => Statics.OnReset(() => (CreationDirectoryPath, s_isInitialized) = (Folder, false));

    public static int WidthFor(int height) => (int)MathF.Round(height * CreationBackgroundWidthRatio);

    public static void Initialization()
    {
        if (s_isInitialized) return;
        s_isInitialized = true;
        s_creationRealDirectoryPath = $"{Host.DataFolder}/{CreationDirectoryPath}/";
    }

    public static void UpdateCreationDirectoryPath(string directoryPath)
    {
        CreationDirectoryPath = directoryPath;
        s_isInitialized = false;
        Initialization();
    }

    public static string GetCreationDirectoryPath(int creationId)
    {
        Initialization();
        return s_creationRealDirectoryPath + creationId.ToString(CultureInfo.InvariantCulture) + "/";
    }

    public static string GetCreationXMLFilePath(int creationId) => GetCreationDirectoryPath(creationId) + CreationXMLFilename + Xml;
    public static string GetCreationThumbnailFilePath(int creationId) => GetCreationDirectoryPath(creationId) + CreationThumbnailFilename + Png;
    public static string GetCreationBackgroundFilePath(int creationId) => GetCreationDirectoryPath(creationId) + CreationBackgroundFilename + Png;
    public static bool IsCreationDirectoryExisting(int creationId) => Directory.Exists(GetCreationDirectoryPath(creationId));
    public static void CreateDirectoryForCreation(int creationId) => Directory.CreateDirectory(GetCreationDirectoryPath(creationId));

    public static int GetFirstEmptyCreationSlot()
    {
        int slot = 0;
        while (slot < MaximumCreations && IsCreationDirectoryExisting(slot)) slot++;
        return slot;
    }

    public static int GetLastCreationSlot()
    {
        for (int slot = MaximumCreations - 1; slot >= 0; slot--)
            if (IsCreationDirectoryExisting(slot)) return slot;
        return MaximumCreations;
    }

    public static void DeleteCreationToDisk(int creationId)
    {
        if (!IsCreationDirectoryExisting(creationId)) return;
        Directory.Delete(GetCreationDirectoryPath(creationId), true);
        for (int slot = creationId + 1; slot <= MaximumCreations; slot++)
        {
            if (!IsCreationDirectoryExisting(slot)) continue;
            if (IsCreationDirectoryExisting(slot - 1)) Directory.Delete(GetCreationDirectoryPath(slot - 1), true);
            Directory.Move(GetCreationDirectoryPath(slot), GetCreationDirectoryPath(slot - 1));
        }
    }

    public static string GetCreationXML(int creationId) => GetCreationXMLFilePath(creationId) is var path && File.Exists(path) ? File.ReadAllText(path) : "";
    public static Texture? GetCreationThumbnailTexture2D(int creationId) => LoadTexture(GetCreationThumbnailFilePath(creationId));
    public static Texture? GetCreationBackgroundTexture2D(int creationId) => LoadTexture(GetCreationBackgroundFilePath(creationId));

    static Texture? LoadTexture(string path)
    {
        if (!File.Exists(path)) return null;
        Texture texture = new(1, 1);
        return texture.Decode(File.ReadAllBytes(path)) ? texture : null;
    }

    static CreationPersistencyManager CreateFor(int creationId) =>
        new Node("CreationPersistencyManager_" + creationId.ToString(CultureInfo.InvariantCulture)).Add<CreationPersistencyManager>();
    public static void SaveCreationXMLToDisk(int creationId, string creationXML) => CreateFor(creationId).SaveCreationXMLToDiskInstance(creationId, creationXML);
    public static void SaveCreationThumbnailToDisk(int creationId, Texture? texture2D) =>
        CreateFor(creationId).SaveCreationThumbnailToDiskInstance(creationId, texture2D);
    public static void SaveCreationBackgroundToDisk(int creationId, Texture? texture2D) =>
        CreateFor(creationId).SaveCreationBackgroundToDiskInstance(creationId, texture2D);

    public void SaveCreationXMLToDiskInstance(int creationId, string creationXML) =>
        Run(Write(creationId, GetCreationXMLFilePath(creationId), () => System.Text.Encoding.UTF8.GetBytes(creationXML)));

    public void SaveCreationThumbnailToDiskInstance(int creationId, Texture? texture2D) =>
        Run(Write(creationId, GetCreationThumbnailFilePath(creationId), PngOf(texture2D)));
    public void SaveCreationBackgroundToDiskInstance(int creationId, Texture? texture2D) =>
        Run(Write(creationId, GetCreationBackgroundFilePath(creationId), PngOf(texture2D)));
    static Func<byte[]>? PngOf(Texture? texture) => texture == null ? null : texture.EncodePng;

    IEnumerator Write(int creationId, string path, Func<byte[]>? content)
    {
        yield return null;
        if (content is null)
        {
            if (File.Exists(path)) File.Delete(path);
        }
        else
        {
            CreateDirectoryForCreation(creationId);
            AtomicFile.Write(path, content());
        }
        Destroy(Node);
    }
}
