using System.Numerics;
using System.Runtime.CompilerServices;
using Silk.NET.OpenGL;

namespace Engine;

/// All that one camera sees, brought into order and handed over in as few calls as possible.
sealed unsafe class DrawList
{
    struct Item
    {
        public Renderer Owner;
        public Mesh? Mesh;                           // none: the owner writes its corners itself
        public int First, Count;
        public Material Material;
        public Matrix4x4 Place;
        public SkinRenderer? Skin;
        public uint Array;
    }

    readonly record struct Key(ulong High, ulong Low, int Index) : IComparable<Key>
    {
        public int CompareTo(Key other) => High != other.High ? High.CompareTo(other.High) : Low != other.Low ? Low.CompareTo(other.Low) : Index.CompareTo(other.Index);
    }

    /// Copies of one mesh.
    record struct Group(int Start, int Count, uint Near, int Call);

    /// As the graphics driver reads it.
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

    GpuStream? placeStream, boneStream, cornerStream, triangleStream, copyStream;
    Gpu.Handle? soupArray;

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
        var drawn = material.Alive() ?? Material.Missing;
        if (drawn.IsUnseen) return;
        if (count == items.Length) Array.Resize(ref items, count * 2);
        ref var item = ref items[count];
        item.Owner = owner;
        item.Mesh = mesh;
        item.First = first;
        item.Count = corners;
        item.Material = drawn;
        item.Place = place;
        item.Skin = skin;
        int queue = Math.Clamp(drawn.Queue, 0, 65535);
        float depth = View.IsFlat ? owner.Plane.Position.Z : View.DepthOf(center);
        if (queue < 2500)
        {
            if (solids == solid.Length) Array.Resize(ref solid, solids * 2);
            // equal things side by side; the order of the calls is found afterwards
            item.Array = mesh?.Sent().Array ?? 0;
            uint thing = (uint)((mesh?.Id ?? RuntimeHelpers.GetHashCode(owner)) * 31 + first);
            solid[solids++] = new((ulong)queue << 48 | (drawn.Look & 0xFFFFFFFF) << 16 | item.Array & 0xFFFF, (ulong)thing << 32 | Ascending(depth), count);
        }
        else
        {
            if (clears == clear.Length) Array.Resize(ref clear, clears * 2);
            ulong order = (ulong)(Math.Clamp(owner.Order, short.MinValue, short.MaxValue) - short.MinValue);
            clear[clears++] = new((ulong)queue << 48 | (ulong)~Ascending(depth) << 16 | order, (ulong)owner.LiveSince, count);
        }
        count++;
    }

    /// A number that sorts like the depth.
    static uint Ascending(float depth)
    {
        uint bits = BitConverter.SingleToUInt32Bits(depth);
        return (bits & 0x80000000) != 0 ? ~bits : bits | 0x80000000;
    }

    /// Builds the calls and sends everything they need, in one piece each.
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

    /// Things with one material go together, the nearest first: they hide most.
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
        && a.Material.Look == b.Material.Look && a.First == b.First && a.Count == b.Count;

    /// Different meshes can share a call when they lie in the same buffers.
    static bool GoTogether(in Item a, in Item b) => a.Mesh is not null && b.Mesh is not null && a.Skin is null && b.Skin is null
        && a.Array != 0 && a.Array == b.Array && a.Material.Look == b.Material.Look;

    static bool IsSmall(in Item it) => it.Mesh is null || (it.Skin is null && it.Mesh.Points.Length <= 128 && it.Mesh.Uv(1) is null && it.Mesh.Uv(2) is null);

    void Make(Key[] keys, int start, int n, bool goesOn)
    {
        ref var a = ref items[keys[start].Index];
        if (a.Mesh is null) { Write(keys, start, n); return; }
        var sent = a.Mesh.Sent();
        int triangles = a.Count / 3, portion = Pace.IsInPortions ? Math.Max(1, Pace.Portion / Math.Max(1, triangles)) : n;
        for (int done = 0; done < n; done += portion)
        {
            int these = Math.Min(portion, n - done), at = placeCount / 3;
            if (a.Skin is null)
                for (int i = 0; i < these; i++) AddRows(ref places, ref placeCount, items[keys[start + done + i].Index].Place);
            if (!goesOn || (Pace.IsInPortions && calls[callCount - 1].Triangles + triangles * these > Pace.Portion))
                Next() = new() { Material = a.Material, Mesh = a.Mesh, Array = sent.Array, IsSmall = sent.IsSmall, First = copyCount, Bones = a.Skin is null ? -1 : Skeleton(a.Skin), Holds = a.Skin is null ? 0 : sent.Holds,
                };
            goesOn = true;
            ref var call = ref calls[callCount - 1];
            call.Count++;
            call.Triangles += triangles * these;
            if (copyCount == copies.Length) Array.Resize(ref copies, copyCount * 2);
            copies[copyCount++] = new() { Corners = a.Count, Count = these, First = sent.First + a.First, Base = sent.Base, Place = at };
        }
    }

    void Write(Key[] keys, int start, int n)
    {
        for (int i = 0; i < n; i++)
        {
            ref var a = ref items[keys[start + i].Index];
            int from = BeginSoup(), corner = soup.CornerCount;
            a.Owner.Write(soup, View, a.First);
            soup.Dye(corner, a.Material);
            EndSoup(from, a.Material);
        }
    }

    /// Neighbours with one material become one call.
    void Join(int start, int n)
    {
        int from = BeginSoup();
        var material = items[clear[start].Index].Material;
        for (int i = start; i < start + n; i++)
        {
            ref var a = ref items[clear[i].Index];
            if (!soup.HasRoom(a.Mesh?.Points.Length ?? 20000))
            {
                EndSoup(from, material);
                from = BeginSoup();
            }
            int corner = soup.CornerCount;
            if (a.Mesh is null) a.Owner.Write(soup, View, a.First);
            else soup.Add(a.Mesh, a.First, a.Count, a.Place);
            soup.Dye(corner, a.Material);
        }
        EndSoup(from, material);
    }

    /// Corners from a hand of their own, after all others.
    internal void Paint(Material material, Action<Soup> paint)
    {
        int from = BeginSoup();
        paint(soup);
        EndSoup(from, material);
    }

    int BeginSoup()
    {
        soup.Base = soup.CornerCount;
        return soup.TriangleCount;
    }

    void EndSoup(int from, Material material)
    {
        if (soup.TriangleCount == from) return;
        Next() = new() { Material = material, First = from, Count = soup.TriangleCount - from, Triangles = (soup.TriangleCount - from) / 3, Base = soup.Base, Bones = -1 };
    }

    ref Call Next()
    {
        if (callCount == calls.Length) Array.Resize(ref calls, callCount * 2);
        return ref calls[callCount++];
    }

    static void AddRows(ref Vector4[] to, ref int at, in Matrix4x4 m)
    {
        if (at + 3 > to.Length) Array.Resize(ref to, to.Length * 2);
        to[at++] = new(m.M11, m.M21, m.M31, m.M41);
        to[at++] = new(m.M12, m.M22, m.M32, m.M42);
        to[at++] = new(m.M13, m.M23, m.M33, m.M43);
    }

    /// Body, mane and armour of one horse share their bones.
    int Skeleton(SkinRenderer it)
    {
        var rest = it.Mesh!.Rest!;
        foreach (var (b, r, start) in skeletons)
            if (ReferenceEquals(b, it.Bones) && ReferenceEquals(r, rest)) return start;
        boneCount = (boneCount + 15) / 16 * 16;      // blocks begin at multiples of 256 bytes
        int at = boneCount, n = Math.Min(Math.Min(rest.Length, it.Bones.Length), GpuProgram.BonesMost);
        for (int i = 0; i < n; i++)
            AddRows(ref bones, ref boneCount, it.Bones[i].Alive() is { } bone ? rest[i] * bone.ToWorldMatrix : it.Node.ToWorldMatrix);
        skeletons.Add((it.Bones, rest, at));
        return at;
    }

    internal void Send()
    {
        if (soupArray is not { IsValid: true }) MakeStreams();
        const int block = GpuProgram.BonesMost * 3;
        if (boneCount > 0 && bones.Length < boneCount + block) Array.Resize(ref bones, boneCount + block);
        placesAt = Upload(placeStream!, places, placeCount, 16);
        copiesAt = Gpu.TakesLists ? Upload(copyStream!, copies, copyCount, 4) : 0;
        bonesAt = Upload(boneStream!, bones, boneCount > 0 ? boneCount + block : 0, 256);
        cornersAt = Upload(cornerStream!, soup.Corners, soup.CornerCount, Vertex.Size);
        Gpu.BindArray(soupArray!.Id);
        trianglesAt = Upload(triangleStream!, soup.Triangles, soup.TriangleCount, 4);
    }
    int placesAt, copiesAt, bonesAt, cornersAt, trianglesAt;

    static int Upload<T>(GpuStream stream, T[] data, int n, int align) where T : unmanaged
    {
        if (n == 0) return 0;
        fixed (T* p = data) return stream.Add(p, n * sizeof(T), align);
    }

    void MakeStreams()
    {
        var gl = Gpu.Gl;
        soupArray = new(GpuKind.Array, gl.GenVertexArray());
        Gpu.BindArray(soupArray.Id);
        placeStream = new(BufferTargetARB.ArrayBuffer, 1 << 20);
        boneStream = new(BufferTargetARB.UniformBuffer, 1 << 20);
        cornerStream = new(BufferTargetARB.ArrayBuffer, 4 << 20);
        triangleStream = new(BufferTargetARB.ElementArrayBuffer, 1 << 20);
        copyStream = new(BufferTargetARB.DrawIndirectBuffer, 1 << 16);
        gl.BindBuffer(BufferTargetARB.ArrayBuffer, cornerStream.Id);
        Vertex.Describe();
        gl.EnableVertexAttribArray(11);
        gl.VertexAttribPointer(11, 1, VertexAttribPointerType.Short, true, Vertex.Size, (void*)18);
        gl.BindBuffer(BufferTargetARB.ElementArrayBuffer, triangleStream.Id);
        gl.VertexAttrib4(8, 1f, 0, 0, 0);            // corners without places of their own stand where they are
        gl.VertexAttrib4(9, 0f, 1, 0, 0);
        gl.VertexAttrib4(10, 0f, 0, 1, 0);
    }

    internal void Run(int from, int to)
    {
        for (int i = from; i < to; i++)
        {
            ref var call = ref calls[i];
            var shader = call.Material.Shader;
            Gpu.Set(shader.Blend);
            Gpu.Set(shader.Cull);
            Gpu.SetDepth(shader.WritesDepth, shader.TestsDepth);
            bool isSoup = call.Mesh is null;
            Gpu.BindArray(isSoup ? soupArray!.Id : call.Array);
            if (call.Bones >= 0) Gpu.Gl.BindBufferRange(BufferTargetARB.UniformBuffer, 1, boneStream!.Id, bonesAt + call.Bones * 16, GpuProgram.BonesMost * 48);
            int variant = call.Material.Variant, rare = variant | shader.RareWord;
            if (rare != variant && !shader.HasProgram(rare, call.Holds))          // one triangle, now: a rare look must not halt the game when it comes
            {
                shader.Program(rare, call.Holds).Take(call.Material, null, isSoup);
                Draw(call, true);
            }
            shader.Program(variant, call.Holds).Take(call.Material, null, isSoup);
            Draw(call, false);
            Gpu.Count(call.Triangles);
        }
    }

    void Draw(in Call call, bool isTrial)
    {
        var gl = Gpu.Gl;
        if (call.Mesh is null)
        {
            gl.DrawElementsBaseVertex(PrimitiveType.Triangles, isTrial ? 3 : (uint)call.Count, DrawElementsType.UnsignedShort,
                (void*)(trianglesAt + call.First * 2), cornersAt / Vertex.Size + call.Base);
            return;
        }
        var kind = call.IsSmall ? DrawElementsType.UnsignedShort : DrawElementsType.UnsignedInt;
        gl.BindBuffer(BufferTargetARB.ArrayBuffer, placeStream!.Id);
        if (Gpu.TakesLists && call.Count > 1 && !isTrial)
        {
            PointAt(0);
            gl.BindBuffer(BufferTargetARB.DrawIndirectBuffer, copyStream!.Id);
            gl.MultiDrawElementsIndirect(PrimitiveType.Triangles, kind, (void*)(copiesAt + call.First * Copies.Size), (uint)call.Count, 0);
            return;
        }
        for (int i = 0; i < (isTrial ? 1 : call.Count); i++)
        {
            if (i > 0) Gpu.Draws++;
            ref var it = ref copies[call.First + i];
            PointAt(it.Place);
            gl.DrawElementsInstancedBaseVertex(PrimitiveType.Triangles, isTrial ? 3 : (uint)it.Corners, kind, (void*)(it.First * (call.IsSmall ? 2 : 4)), isTrial ? 1 : (uint)it.Count, it.Base);
        }
    }

    void PointAt(int place)
    {
        for (uint r = 0; r < 3; r++) Gpu.Gl.VertexAttribPointer(8 + r, 4, VertexAttribPointerType.Float, false, 48, (void*)(placesAt + place * 48 + r * 16));
    }
}
