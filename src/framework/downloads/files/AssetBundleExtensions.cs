using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using Vorel.Addressables;
using Vorel.Sprites;

namespace Vorel.Downloads.Extensions;

public static class BinaryReaderExtensions
{
    public static T ReadStructure<T>(this BinaryReader reader) where T : struct => BytesToStructure<T>(reader.ReadBytes(Unsafe.SizeOf<T>()));

    /// <summary>Throws if there are too few bytes, as in a truncated file.</summary>
    public static T BytesToStructure<T>(byte[] bytes) where T : struct =>
        bytes.Length < Unsafe.SizeOf<T>() ? throw new EndOfStreamException() : MemoryMarshal.Read<T>(bytes);
}

public static class AssetBundleExtensions
{
    public static VorelSpriteAtlasData? LoadAtlasData(this AssetBundle bundle, string name) =>
        (bundle.LoadAsset(name, typeof(Node)) as Node)?.Get<VorelSpriteAtlasData>();
}
