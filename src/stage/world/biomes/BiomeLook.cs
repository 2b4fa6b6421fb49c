namespace Velmora.Stage;

/// All that makes one biome what it is. Each has a file of its own.
abstract class BiomeLook
{
    public abstract eBiomeId Id { get; }
    public abstract RoadInks Road { get; }
    public abstract Ridge[] Horizon { get; }
    public abstract IEnumerable<Thing> Things { get; }

    /// What the ground is strewn with.
    public abstract string Tile { get; }
    public abstract int Low { get; }
    public abstract int High { get; }
    public abstract int Cliff { get; }
    public virtual float Strata => 0;
    public virtual float Dapple => 0.15f;
    public virtual float Fields => 0;

    /// Small things painted into the ground, in two inks, and how many of them.
    public abstract (int one, int other, float many) Blooms { get; }

    /// Walls or slopes beside the road; none when 0.
    public virtual float Slopes => 0;
    public abstract (int low, int high) Dust { get; }

    /// The ink of the light that falls between the trees; none when 0.
    public virtual int Shafts => 0;

    /// The large one on the horizon, and those beside the road.
    public abstract (Func<Shape> make, float size) Wonder { get; }
    public abstract (Func<Shape> make, float size)[] Monuments { get; }

    /// How far ahead trees take their simpler form.
    public virtual float Detail => 46;

    public abstract void Grow(Garden garden);

    protected static Thing InTwoForms(string name, Func<bool, Shape> make) => new(name, () => make(false)) { Far = () => make(true) };

    public string Asset => Vorel.Extensions.EnumExtensions.EnumToAssetName(Id.Value);
    public string PathOf(string thing) => $"Prefabs/Ride/Scenery/{Asset}/{thing}";
    public string MaterialOf(string part) => $"Materials/Ride/{Asset}/{part}";

    public static readonly BiomeLook[] All = [new EverbloomWoods(), new FlowerFields(), new TundraForest(), new Desert(), new Jungle()];
}
