using SkiaSharp;

namespace Velmora.Stage;

/// <summary>All that makes one biome what it is. Each has a file of its own and is found by itself.</summary>
abstract class BiomeLook
{
    public abstract eBiomeId Id { get; }
    public abstract Dress Dress { get; }
    public abstract Climate Climate { get; }
    public abstract Drift Drift { get; }
    public abstract RoadInks Road { get; }

    /// <summary>Paints the steps between lanes of different height.</summary>
    public virtual Action<SKCanvas, BiomeLook> Bank => BankPicture.Grown;
    public abstract Ridge[] Horizon { get; }
    public abstract IEnumerable<Thing> Things { get; }

    /// <summary>What the ground is strewn with.</summary>
    public abstract string Tile { get; }
    public abstract int Low { get; }
    public abstract int High { get; }
    public abstract int Cliff { get; }
    public virtual float Strata => 0;
    public virtual float Dapple => 0.15f;
    public virtual float Fields => 0;

    /// <summary>Small things painted into the ground, in two inks, and how many of them.</summary>
    public abstract (int one, int other, float many) Blooms { get; }

    /// <summary>Walls or slopes beside the road; none when 0.</summary>
    public virtual float Slopes => 0;
    public abstract (int low, int high) Dust { get; }

    /// <summary>The ink of the light that falls between the trees; none when 0.</summary>
    public virtual int Shafts => 0;

    /// <summary>Whether lights dance over its horizon at night.</summary>
    public virtual bool HasAurora => false;

    /// <summary>Whether its trees are firs, whose needles are drawn and not painted: that costs far less.</summary>
    public virtual bool HasNeedles => false;

    /// <summary>The large one on the horizon, and those beside the road.</summary>
    public abstract (Func<Shape> make, float size) Wonder { get; }
    public abstract (Func<Shape> make, float size)[] Monuments { get; }

    /// <summary>How far ahead trees take their simpler form.</summary>
    public virtual float Detail => 46;

    public abstract void Grow(Garden garden);

    protected static Thing InTwoForms(string name, Func<bool, Shape> make) => new(name, () => make(false)) { Far = () => make(true) };

    public string Asset => Vorel.Extensions.EnumExtensions.EnumToAssetName(Id.Value);
    public string PathOf(string thing) => $"Prefabs/Ride/Scenery/{Asset}/{thing}";
    public string MaterialOf(string part) => $"Materials/Ride/{Asset}/{part}";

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
