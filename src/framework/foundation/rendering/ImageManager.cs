// Renders cameras to images and handles image files.

namespace Vorel.Utilities;

public static class ImageManager
{
    const string TexturesPath = "Textures/";

    /// <summary>Renders the camera once into a texture of the given size.</summary>
    public static Texture? RenderToTexture(Camera? cameraToRender, int textureWidth, int textureHeight, Texture? destination = null,
        bool apply = true, bool respectAspect = true, string? renderTexturePath = null, bool clearColourBuffer = true, bool garbageCollect = false)
    {
        if (cameraToRender == null) return destination;
        bool isRented = string.IsNullOrEmpty(renderTexturePath);
        var target = isRented ? RenderTexture.Rent(textureWidth, textureHeight) : Resources.Load<RenderTexture>(TexturesPath + renderTexturePath);
        if (clearColourBuffer && target != null) RenderTexture.Clear(target, default);
        if (respectAspect) cameraToRender.Aspect = (float)textureWidth / textureHeight;
        cameraToRender.Target = target;
        cameraToRender.Render();

        if (destination == null) destination = new Texture(textureWidth, textureHeight);
        if (target != null) Read(target, destination, textureWidth, textureHeight);
        if (apply) destination.MarkDirty();
        if (isRented)
        {
            cameraToRender.Target = null;
            target!.Return();
        }
        Resources.UnloadUnused();
        if (garbageCollect) GC.Collect();
        return destination;
    }

    static void Read(RenderTexture from, Texture to, int width, int height)
    {
        var source = from.Pixels;
        width = Math.Min(width, Math.Min(from.Width, to.Width));
        height = Math.Min(height, Math.Min(from.Height, to.Height));
        for (int y = 0; y < height; y++) Array.Copy(source, y * from.Width, to.Pixels, y * to.Width, width);
    }

    public static void SaveTextureToDisk(string directory, string filename, Texture texture)
    {
        Directory.CreateDirectory(directory);
        File.WriteAllBytes(Path.Combine(directory, filename), texture.EncodePng());
    }

    public static Texture? LoadTextureFromDisk(string directory, string filename)
    {
        string path = Path.Combine(directory, filename);
        if (!File.Exists(path)) return null;
        var texture = new Texture(0, 0);
        texture.Decode(File.ReadAllBytes(path));
        return texture;
    }

    public static void DeleteFileFromDisk(string directory, string filename)
    {
        string path = Path.Combine(directory, filename);
        if (File.Exists(path)) File.Delete(path);
    }

    public static void RenameFileFromDisk(string oldDirectory, string oldFilename, string newDirectory, string newFilename)
    {
        string path = Path.Combine(oldDirectory, oldFilename);
        if (File.Exists(path)) File.Move(path, Path.Combine(newDirectory, newFilename));
    }
}
