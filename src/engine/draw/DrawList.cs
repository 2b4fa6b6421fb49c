using System.Runtime.CompilerServices;

namespace Engine;

/// <summary>All that one camera sees, brought into order and handed over in as few calls as possible.</summary>
sealed partial class DrawList
{
    struct Item
    {
        public Renderer Owner;
        public Mesh? Mesh;                           // none: the owner writes its corners itself
        public int First, Count;
        public Material Material;
        public Matrix4x4 Place;
        public SkinRenderer? Skin;
        public bool IsMirrored;                      // one sees the other side of each triangle
        public uint Array;
    }

    readonly record struct Key(ulong High, ulong Low, int Index) : IComparable<Key>
    {
        public int CompareTo(Key other) => High != other.High ? High.CompareTo(other.High) : Low != other.Low
            ? Low.CompareTo(other.Low) : Index.CompareTo(other.Index);
    }

    /// <summary>Copies of one mesh.</summary>
    record struct Group(int Start, int Count, uint Near, int Call);

    /// <summary>As the graphics driver reads it.</summary>
    struct Copies
    {
        public int Corners, Count, First, Base, Place;
        public const int Size = 20;
    }

    struct Call
    {
        public Material Material;
        public Mesh? Mesh;                           // none: from the soup
        public uint Array;
        public bool IsSmall;
        public int First, Count;                     // in the list of copies; in the soup: corners of triangles
        public int Triangles;
        public int Bones;                            // in the list of bones, or -1
        public int Holds;                            // bones that hold a point
        public bool IsMirrored;
        public int Base;                             // first corner, in the soup
    }

    Item[] items = new Item[256];
    Key[] solid = new Key[256], clear = new Key[256], order = new Key[64];
    Group[] groups = new Group[64];
    uint[] nearest = new uint[64];                   // of each call to come
    Call[] calls = new Call[128];
    Copies[] copies = new Copies[128];
    int count, solids, clears, callCount, copyCount;
    Vector4[] places = new Vector4[1024], bones = new Vector4[1024];
    int placeCount, boneCount;
    readonly List<(Node[] bones, Matrix4x4[] rest, int at)> skeletons = [];
    readonly Soup soup = new();

    internal readonly View View = new();
    internal int Mask;
    internal bool IsOverlay;                         // canvases over the whole window, and nothing else

    internal bool Sees(Bounds box) => View.Sees(box);

    internal void Clear()
    {
        Array.Clear(items, 0, count);
        Array.Clear(calls, 0, callCount);
        skeletons.Clear();
        count = solids = clears = callCount = copyCount = placeCount = boneCount = 0;
        soup.Clear();
    }

    internal void Add(Renderer owner, Mesh? mesh, int first, int corners, Material? material, in Matrix4x4 place, Vector3 center, SkinRenderer? skin = null)
    {
        var drawn = material.IfExists() ?? Material.Missing;
        if (drawn.IsUnseen || drawn.Shader.HidesClear && mesh is { IsClear: true }) return;
        if (count == items.Length) Array.Resize(ref items, count * 2);
        ref var item = ref items[count];
        item.Owner = owner;
        item.Mesh = mesh;
        item.First = first;
        item.Count = corners;
        item.Material = drawn;
        item.Place = place;
        item.Skin = skin;
        item.IsMirrored = mesh is not null && place.GetDeterminant() < 0;
        int queue = Math.Clamp(drawn.Queue, 0, 65535);
        float depth = View.IsFlat ? owner.Plane.Position.Z : View.DepthOf(center);
        if (queue < 2500)
        {
            if (solids == solid.Length) Array.Resize(ref solid, solids * 2);
            // equal things side by side; the order of the calls is found afterwards
            item.Array = mesh?.Sent().Array ?? 0;
            uint thing = (uint)(skin is not null ? RuntimeHelpers.GetHashCode(skin.Bones) : (mesh?.Id ?? RuntimeHelpers.GetHashCode(owner)) * 31 + first);
            solid[solids++] = new((ulong)queue << 48 | (drawn.Look & 0xFFFFFFFF) << 16 | item.Array & 0xFFFF, (ulong)thing << 32 | Ascending(depth), count);
        }
        else
        {
            if (clears == clear.Length) Array.Resize(ref clear, clears * 2);
            ulong order = (ulong)(Math.Clamp(owner.Order, short.MinValue, short.MaxValue) - short.MinValue);
            clear[clears++] = new((ulong)queue << 48 | (ulong)~Ascending(depth) << 16 | order, (ulong)owner.LiveSince, count);
        }
        count++;
        if (drawn.Again is not { } again) return;
        corners = Math.Min(corners, (mesh?.Again ?? int.MaxValue) - first);
        if (corners > 0) Add(owner, mesh, first, corners, again, place, center, skin);
    }

    // A number that sorts like the depth.
    static uint Ascending(float depth)
    {
        uint bits = BitConverter.SingleToUInt32Bits(depth);
        return (bits & 0x80000000) != 0 ? ~bits : bits | 0x80000000;
    }

    /// <summary>Builds the calls and sends everything they need, in one piece each.</summary>
    internal void Prepare()
    {
        soup.Clear();
        placeCount = boneCount = callCount = copyCount = 0;
        solid.AsSpan(0, solids).Sort();
        clear.AsSpan(0, clears).Sort();
        PrepareSolids();
        SolidCalls = callCount;
        for (int i = 0; i < clears;)
        {
            ref var a = ref items[clear[i].Index];
            int n = 1;
            if (IsSmall(a))
            {
                while (i + n < clears && items[clear[i + n].Index] is var next && next.Material.BareLook == a.Material.BareLook && IsSmall(next)) n++;
                Join(i, n);
            }
            else
            {
                while (i + n < clears && AreAlike(a, items[clear[i + n].Index])) n++;
                a.Array = a.Mesh!.Sent().Array;
                Make(clear, i, n, i > 0 && callCount > SolidCalls && GoTogether(items[clear[i - 1].Index], a));
            }
            i += n;
        }
    }

    // Things with one material go together, the nearest first: they hide most.
    void PrepareSolids()
    {
        int groupCount = 0, coming = -1;
        for (int i = 0; i < solids;)
        {
            int start = i;
            uint near = (uint)solid[i].Low;
            ref var a = ref items[solid[i].Index];
            for (i++; i < solids && solid[i].High == solid[start].High && AreAlike(a, items[solid[i].Index]); i++) near = Math.Min(near, (uint)solid[i].Low);
            if (groupCount == groups.Length)
            {
                Array.Resize(ref groups, groupCount * 2);
                Array.Resize(ref order, groupCount * 2);
                Array.Resize(ref nearest, groupCount * 2);
            }
            if (start == 0 || solid[start].High >> 48 != solid[start - 1].High >> 48 || !GoTogether(items[solid[start - 1].Index], a)) nearest[++coming] = near;
            else nearest[coming] = Math.Min(nearest[coming], near);
            groups[groupCount++] = new(start, i - start, near, coming);
        }
        for (int g = 0; g < groupCount; g++)
        {
            var (start, _, near, call) = groups[g];
            order[g] = new(solid[start].High >> 48 << 48 | (ulong)nearest[call] << 16 | (uint)call & 0xFFFF, near, g);
        }
        order.AsSpan(0, groupCount).Sort();
        for (int i = 0; i < groupCount; i++)
        {
            var group = groups[order[i].Index];
            Make(solid, group.Start, group.Count, i > 0 && group.Call == groups[order[i - 1].Index].Call);
        }
    }

    internal int SolidCalls { get; private set; }
    internal int Calls => callCount;

    static bool AreAlike(in Item a, in Item b) => a.Mesh is not null && a.Skin is null && b.Skin is null && ReferenceEquals(a.Mesh, b.Mesh)
        && a.Material.Look == b.Material.Look && a.First == b.First && a.Count == b.Count && a.IsMirrored == b.IsMirrored;

    // Different meshes can share a call when they lie in the same buffers.
    static bool GoTogether(in Item a, in Item b) => a.Mesh is not null && b.Mesh is not null && HaveOneSkeleton(a, b)
        && a.Array != 0 && a.Array == b.Array && a.Material.Look == b.Material.Look && a.IsMirrored == b.IsMirrored;

    // Mane and tail, or the pieces of an armour; what has no bones at all, too.
    static bool HaveOneSkeleton(in Item a, in Item b) => ReferenceEquals(a.Skin?.Bones, b.Skin?.Bones)
        && (a.Skin is null || ReferenceEquals(a.Mesh!.Rest, b.Mesh!.Rest));

    static bool IsSmall(in Item it) => IsSmall(it.Mesh, it.Skin);
    internal static bool IsSmall(Mesh? mesh, SkinRenderer? skin) =>
        mesh is null || (skin is null && mesh.Points.Length <= 128 && mesh.Uv(1) is null && mesh.Uv(2) is null);
}
