using System.Runtime.CompilerServices;

namespace Engine;

/// <summary>Everything that one camera sees, sorted and submitted in as few draw calls as possible.</summary>
sealed partial class DrawList
{
    struct Item
    {
        public Renderer Owner;
        public Mesh? Mesh;                           // null: the owner writes its vertices itself
        public int FirstIndex, IndexCount;
        public Material Material;
        public Matrix4x4 WorldMatrix;
        public SkinRenderer? Skin;
        public bool IsMirrored;                      // the transform reverses the winding of each triangle
        public uint VertexArray;
    }

    readonly record struct SortKey(ulong High, ulong Low, int Index) : IComparable<SortKey>
    {
        public int CompareTo(SortKey other) => High != other.High ? High.CompareTo(other.High) : Low != other.Low
            ? Low.CompareTo(other.Low) : Index.CompareTo(other.Index);
    }

    /// <summary>Instances of one mesh.</summary>
    record struct InstanceGroup(int Start, int Count, uint NearestDepth, int Call);

    /// <summary>An indirect draw command, as the graphics driver reads it.</summary>
    struct DrawCommand
    {
        public int IndexCount, InstanceCount, FirstIndex, BaseVertex, BaseInstance;
        public const int Size = 20;
    }

    struct DrawCall
    {
        public Material Material;
        public Mesh? Mesh;                           // null: from the batch
        public uint VertexArray;
        public bool HasShortIndices;
        public int First, Count;                     // in commands; for the batch: in its indices
        public int TriangleCount;
        public int FirstBone;                        // in boneData, or -1
        public int BonesPerVertex;
        public bool IsMirrored;
        public int BaseVertex;                       // in the batch
    }

    Item[] items = new Item[256];
    SortKey[] opaque = new SortKey[256], transparent = new SortKey[256], groupOrder = new SortKey[64];
    InstanceGroup[] groups = new InstanceGroup[64];
    uint[] nearestDepths = new uint[64];             // for each draw call to come, the depth of its nearest item
    DrawCall[] calls = new DrawCall[128];
    DrawCommand[] commands = new DrawCommand[128];
    int count, opaqueCount, transparentCount, callCount, commandCount;
    Vector4[] instanceData = new Vector4[1024], boneData = new Vector4[1024];
    int instanceDataCount, boneDataCount;
    readonly List<(Node[] bones, Matrix4x4[] inverseBindPoses, int start)> skeletons = [];
    readonly DynamicBatch batch = new();

    internal readonly View View = new();
    internal int Mask;
    internal bool IsOverlay;                         // only overlay canvases

    internal bool IsVisible(Bounds box) => View.IsVisible(box);

    internal void Clear()
    {
        Array.Clear(items, 0, count);
        Array.Clear(calls, 0, callCount);
        skeletons.Clear();
        count = opaqueCount = transparentCount = callCount = commandCount = instanceDataCount = boneDataCount = 0;
        batch.Clear();
    }

    internal void Add(Renderer owner, Mesh? mesh, int firstIndex, int indexCount, Material? material, in Matrix4x4 matrix, Vector3 center, SkinRenderer? skin = null)
    {
        var usedMaterial = material.IfExists() ?? Material.Missing;
        if (usedMaterial.IsInvisible || usedMaterial.Shader.UsesVertexOpacity && mesh is { IsInvisible: true }) return;
        if (count == items.Length) Array.Resize(ref items, count * 2);
        ref var item = ref items[count];
        item.Owner = owner;
        item.Mesh = mesh;
        item.FirstIndex = firstIndex;
        item.IndexCount = indexCount;
        item.Material = usedMaterial;
        item.WorldMatrix = matrix;
        item.Skin = skin;
        item.IsMirrored = mesh is not null && matrix.GetDeterminant() < 0;
        int queue = Math.Clamp(usedMaterial.Queue, 0, 65535);
        float depth = View.IsOrthographic ? owner.DepthNode.Position.Z : View.DepthOf(center);
        if (queue < 2500)
        {
            if (opaqueCount == opaque.Length) Array.Resize(ref opaque, opaqueCount * 2);
            // groups equal items; the order of the draw calls is computed later
            item.VertexArray = mesh?.Upload().VertexArray ?? 0;
            uint instanceKey = (uint)(skin is not null ? RuntimeHelpers.GetHashCode(skin.Bones) : (mesh?.Id ?? RuntimeHelpers.GetHashCode(owner)) * 31 + firstIndex);
            opaque[opaqueCount++] = new((ulong)queue << 48 | (usedMaterial.StateHash & 0xFFFFFFFF) << 16 | item.VertexArray & 0xFFFF,
                (ulong)instanceKey << 32 | ToSortBits(depth), count);
        }
        else
        {
            if (transparentCount == transparent.Length) Array.Resize(ref transparent, transparentCount * 2);
            ulong sortOrder = (ulong)(Math.Clamp(owner.Order, short.MinValue, short.MaxValue) - short.MinValue);
            transparent[transparentCount++] = new((ulong)queue << 48 | (ulong)~ToSortBits(depth) << 16 | sortOrder, (ulong)owner.LiveSince, count);
        }
        count++;
        if (usedMaterial.SecondPass is not { } secondPass) return;
        indexCount = Math.Min(indexCount, (mesh?.SecondPassCount ?? int.MaxValue) - firstIndex);
        if (indexCount > 0) Add(owner, mesh, firstIndex, indexCount, secondPass, matrix, center, skin);
    }

    // An integer that sorts like the depth.
    static uint ToSortBits(float depth)
    {
        uint bits = BitConverter.SingleToUInt32Bits(depth);
        return (bits & 0x80000000) != 0 ? ~bits : bits | 0x80000000;
    }

    /// <summary>Sorts the items and builds the draw calls.</summary>
    internal void Prepare()
    {
        batch.Clear();
        instanceDataCount = boneDataCount = callCount = commandCount = 0;
        opaque.AsSpan(0, opaqueCount).Sort();
        transparent.AsSpan(0, transparentCount).Sort();
        PrepareOpaque();
        OpaqueCallCount = callCount;
        for (int i = 0; i < transparentCount;)
        {
            ref var a = ref items[transparent[i].Index];
            int n = 1;
            if (CanBatch(a))
            {
                while (i + n < transparentCount && items[transparent[i + n].Index] is var next
                    && next.Material.BatchHash == a.Material.BatchHash && CanBatch(next)) n++;
                AddBatched(i, n);
            }
            else
            {
                while (i + n < transparentCount && CanInstance(a, items[transparent[i + n].Index])) n++;
                a.VertexArray = a.Mesh!.Upload().VertexArray;
                AddInstanced(transparent, i, n, i > 0 && callCount > OpaqueCallCount && CanMultiDraw(items[transparent[i - 1].Index], a));
            }
            i += n;
        }
    }

    // Groups items by material, the nearest first: they hide most.
    void PrepareOpaque()
    {
        int groupCount = 0, callIndex = -1;
        for (int i = 0; i < opaqueCount;)
        {
            int start = i;
            uint nearestDepth = (uint)opaque[i].Low;
            ref var a = ref items[opaque[i].Index];
            for (i++; i < opaqueCount && opaque[i].High == opaque[start].High && CanInstance(a, items[opaque[i].Index]); i++)
                nearestDepth = Math.Min(nearestDepth, (uint)opaque[i].Low);
            if (groupCount == groups.Length)
            {
                Array.Resize(ref groups, groupCount * 2);
                Array.Resize(ref groupOrder, groupCount * 2);
                Array.Resize(ref nearestDepths, groupCount * 2);
            }
            if (start == 0 || opaque[start].High >> 48 != opaque[start - 1].High >> 48 || !CanMultiDraw(items[opaque[start - 1].Index], a))
                nearestDepths[++callIndex] = nearestDepth;
            else nearestDepths[callIndex] = Math.Min(nearestDepths[callIndex], nearestDepth);
            groups[groupCount++] = new(start, i - start, nearestDepth, callIndex);
        }
        for (int g = 0; g < groupCount; g++)
        {
            var (start, _, nearestDepth, call) = groups[g];
            groupOrder[g] = new(opaque[start].High >> 48 << 48 | (ulong)nearestDepths[call] << 16 | (uint)call & 0xFFFF, nearestDepth, g);
        }
        groupOrder.AsSpan(0, groupCount).Sort();
        for (int i = 0; i < groupCount; i++)
        {
            var group = groups[groupOrder[i].Index];
            AddInstanced(opaque, group.Start, group.Count, i > 0 && group.Call == groups[groupOrder[i - 1].Index].Call);
        }
    }

    internal int OpaqueCallCount { get; private set; }
    internal int CallCount => callCount;

    static bool CanInstance(in Item a, in Item b) => a.Mesh is not null && a.Skin is null && b.Skin is null && ReferenceEquals(a.Mesh, b.Mesh)
        && a.Material.StateHash == b.Material.StateHash && a.FirstIndex == b.FirstIndex && a.IndexCount == b.IndexCount && a.IsMirrored == b.IsMirrored;

    // Different meshes can share a draw call if they are in the same buffers.
    static bool CanMultiDraw(in Item a, in Item b) => a.Mesh is not null && b.Mesh is not null && ShareSkeleton(a, b)
        && a.VertexArray != 0 && a.VertexArray == b.VertexArray && a.Material.StateHash == b.Material.StateHash && a.IsMirrored == b.IsMirrored;

    // True for mane and tail, or the pieces of armor; also if neither has bones.
    static bool ShareSkeleton(in Item a, in Item b) => ReferenceEquals(a.Skin?.Bones, b.Skin?.Bones)
        && (a.Skin is null || ReferenceEquals(a.Mesh!.InverseBindPoses, b.Mesh!.InverseBindPoses));

    static bool CanBatch(in Item it) => CanBatch(it.Mesh, it.Skin);
    internal static bool CanBatch(Mesh? mesh, SkinRenderer? skin) =>
        mesh is null || (skin is null && mesh.Positions.Length <= 128 && mesh.GetUv(1) is null && mesh.GetUv(2) is null);
}
