using SkiaSharp;

namespace Velmora.Stage;

/// <summary>Everything that defines the look of a biome. Each biome has a file of its own, and is found by reflection.</summary>
abstract class BiomeLook
{
    public abstract eBiomeId Id { get; }
    public abstract TrackColors TrackColors { get; }
    public abstract Climate Climate { get; }
    public abstract DriftParticles Drift { get; }
    public abstract RoadColors Road { get; }

    /// <summary>Paints the banks between lanes of different heights.</summary>
    public virtual Action<SKCanvas, BiomeLook> Bank => BankTexture.Grassy;
    public abstract Ridge[] Horizon { get; }
    public abstract IEnumerable<SceneryProp> Props { get; }

    /// <summary>The texture of what lies scattered on the ground.</summary>
    public abstract string GroundTexture { get; }
    public abstract int LowColor { get; }
    public abstract int HighColor { get; }
    public abstract int CliffColor { get; }
    public virtual float StrataStrength => 0;
    public virtual float DappleStrength => 0.15f;
    public virtual float FlowerFieldStrength => 0;

    /// <summary>Small details painted into the ground: their two colors, and how many there are.</summary>
    public abstract (int color, int otherColor, float density) Blooms { get; }

    /// <summary>Height of the walls or slopes beside the road; none when 0.</summary>
    public virtual float SlopeHeight => 0;
    public abstract (int minColor, int maxColor) DustColors { get; }

    /// <summary>The color of the light that falls between the trees; none when 0.</summary>
    public virtual int ShaftColor => 0;

    /// <summary>Whether lights dance over its horizon at night.</summary>
    public virtual bool HasAurora => false;

    /// <summary>Whether its trees are firs. Their needles are drawn by the shader, which is far cheaper than a leaf texture.</summary>
    public virtual bool HasNeedles => false;

    /// <summary>The landmark on the horizon. Monuments are the ones beside the road.</summary>
    public abstract (Func<MeshBuilder> make, float size) Wonder { get; }
    public abstract (Func<MeshBuilder> make, float size)[] Monuments { get; }

    /// <summary>The distance at which trees switch to their LOD.</summary>
    public virtual float LodDistance => 46;

    public abstract void BuildScenery(SceneryBuilder builder);

    protected static SceneryProp WithLod(string name, Func<bool, MeshBuilder> make) => new(name, () => make(false)) { Lod = () => make(true) };

    public string Asset => Vorel.Extensions.EnumExtensions.EnumToAssetName(Id.Value);
    public string PropPathOf(string prop) => $"Prefabs/Ride/Scenery/{Asset}/{prop}";
    public string MaterialPathOf(string part) => $"Materials/Ride/{Asset}/{part}";

    /// <summary>In the order of the biomes.</summary>
    public static readonly BiomeLook[] All =
    [
        .. typeof(BiomeLook).Assembly.GetTypes().Where(type => type.IsSubclassOf(typeof(BiomeLook)))
            .Select(type => (BiomeLook)Activator.CreateInstance(type)!).OrderBy(look => eBiomeId.ALL.ToList().IndexOf(look.Id)),
    ];

    public static BiomeLook? Of(string biome)
    {
        foreach (var look in All)
            if (look.Id.Value == biome) return look;
        return null;
    }
}
