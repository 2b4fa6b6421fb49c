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
    }

    readonly record struct Key(ulong High, ulong Low, int Index) : IComparable<Key>
    {
        public int CompareTo(Key other) => High != other.High ? High.CompareTo(other.High) : Low != other.Low ? Low.CompareTo(other.Low) : Index.CompareTo(other.Index);
    }

    struct Call
    {
        public Material Material;
        public Mesh? Mesh;
        public int First, Count;                     // corners of triangles
        public int Places, Copies;                   // in the list of places
        public int Bones;                            // in the list of bones, or -1
        public int Base;                             // first corner, in the soup
    }

    Item[] items = new Item[256];
    Key[] solid = new Key[256], clear = new Key[256], groups = new Key[64];
    Call[] calls = new Call[128];
    int count, solids, clears, callCount;
    Vector4[] places = new Vector4[1024], bones = new Vector4[1024];
    int placeCount, boneCount;
    readonly List<(Node[] bones, Matrix4x4[] rest, int at)> skeletons = [];
    readonly Soup soup = new();

    GpuStream? placeStream, boneStream, cornerStream, triangleStream;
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
        count = solids = clears = callCount = placeCount = boneCount = 0;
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
            // equal things side by side; the order of the groups is found afterwards
            ulong thing = (uint)(mesh is null ? RuntimeHelpers.GetHashCode(owner) : mesh.Id) & 0xFFFFFF;
            solid[solids++] = new((ulong)queue << 48 | ((ulong)(uint)drawn.Id & 0xFFFFFF) << 24 | thing, (ulong)(uint)first << 32 | Ascending(depth), count);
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
        placeCount = boneCount = callCount = 0;
        solid.AsSpan(0, solids).Sort();
        clear.AsSpan(0, clears).Sort();
        int groupCount = 0;
        for (int i = 0; i < solids;)
        {
            int start = i;
            uint near = (uint)solid[i].Low;
            ref var a = ref items[solid[i].Index];
            for (i++; i < solids && AreAlike(a, items[solid[i].Index]); i++) near = Math.Min(near, (uint)solid[i].Low);
            if (groupCount == groups.Length) Array.Resize(ref groups, groupCount * 2);
            groups[groupCount++] = new(solid[start].High >> 48 << 48 | near, (ulong)(uint)start << 32 | (uint)(i - start), groupCount);
        }
        groups.AsSpan(0, groupCount).Sort();
        for (int g = 0; g < groupCount; g++)
        {
            int start = (int)(groups[g].Low >> 32), n = (int)(uint)groups[g].Low;
            Make(solid, start, n);
        }
        SolidCalls = callCount;
        for (int i = 0; i < clears;)
        {
            ref var a = ref items[clear[i].Index];
            int n = 1;
            if (IsSmall(a))
            {
                while (i + n < clears && ReferenceEquals(items[clear[i + n].Index].Material, a.Material) && IsSmall(items[clear[i + n].Index])) n++;
                Join(i, n);
            }
            else
            {
                while (i + n < clears && AreAlike(a, items[clear[i + n].Index])) n++;
                Make(clear, i, n);
            }
            i += n;
        }
    }

    internal int SolidCalls { get; private set; }
    internal int Calls => callCount;

    static bool AreAlike(in Item a, in Item b) => a.Mesh is not null && a.Skin is null && b.Skin is null && ReferenceEquals(a.Mesh, b.Mesh)
        && ReferenceEquals(a.Material, b.Material) && a.First == b.First && a.Count == b.Count;

    static bool IsSmall(in Item it) => it.Mesh is null || (it.Skin is null && it.Mesh.Points.Length <= 128 && it.Mesh.Uv(1) is null && it.Mesh.Uv(2) is null);

    void Make(Key[] keys, int start, int n)
    {
        ref var a = ref items[keys[start].Index];
        if (a.Mesh is null) { Write(keys, start, n); return; }
        if (a.Skin is null)
        {
            int at = placeCount;
            for (int i = 0; i < n; i++) AddRows(ref places, ref placeCount, items[keys[start + i].Index].Place);
            Next() = new() { Material = a.Material, Mesh = a.Mesh, First = a.First, Count = a.Count, Places = at, Copies = n, Bones = -1 };
            return;
        }
        Next() = new() { Material = a.Material, Mesh = a.Mesh, First = a.First, Count = a.Count, Copies = 1, Bones = Skeleton(a.Skin) };
    }

    void Write(Key[] keys, int start, int n)
    {
        for (int i = 0; i < n; i++)
        {
            ref var a = ref items[keys[start + i].Index];
            int from = BeginSoup();
            a.Owner.Write(soup, View, a.First);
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
            if (a.Mesh is null) a.Owner.Write(soup, View, a.First);
            else soup.Add(a.Mesh, a.First, a.Count, a.Place);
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
        Next() = new() { Material = material, First = from, Count = soup.TriangleCount - from, Base = soup.Base, Bones = -1 };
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
        bonesAt = Upload(boneStream!, bones, boneCount > 0 ? boneCount + block : 0, 256);
        cornersAt = Upload(cornerStream!, soup.Corners, soup.CornerCount, Vertex.Size);
        Gpu.BindArray(soupArray!.Id);
        trianglesAt = Upload(triangleStream!, soup.Triangles, soup.TriangleCount, 4);
    }
    int placesAt, bonesAt, cornersAt, trianglesAt;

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
        gl.BindBuffer(BufferTargetARB.ArrayBuffer, cornerStream.Id);
        Vertex.Describe();
        gl.BindBuffer(BufferTargetARB.ElementArrayBuffer, triangleStream.Id);
        gl.VertexAttrib4(8, 1f, 0, 0, 0);            // corners without places of their own stand where they are
        gl.VertexAttrib4(9, 0f, 1, 0, 0);
        gl.VertexAttrib4(10, 0f, 0, 1, 0);
    }

    internal void Run(int from, int to)
    {
        var gl = Gpu.Gl;
        for (int i = from; i < to; i++)
        {
            ref var call = ref calls[i];
            var shader = call.Material.Shader;
            Gpu.Set(shader.Blend);
            Gpu.Set(shader.Cull);
            Gpu.SetDepth(shader.WritesDepth, shader.TestsDepth);
            var mesh = call.Mesh?.Sent();
            bool isSkinned = call.Bones >= 0;
            int variant = call.Material.Variant, rare = variant | shader.RareWord;
            bool isFirst = rare != variant && !shader.HasProgram(rare, isSkinned);      // one triangle, now: a rare look must not halt the game when it comes
            shader.Program(isFirst ? rare : variant, isSkinned).Take(call.Material);
            if (mesh == null)
            {
                Gpu.BindArray(soupArray!.Id);
                void* corners = (void*)(trianglesAt + call.First * 2);
                int start = cornersAt / Vertex.Size + call.Base;
                if (isFirst)
                {
                    gl.DrawElementsBaseVertex(PrimitiveType.Triangles, 3, DrawElementsType.UnsignedShort, corners, start);
                    shader.Program(variant, isSkinned).Take(call.Material);
                }
                gl.DrawElementsBaseVertex(PrimitiveType.Triangles, (uint)call.Count, DrawElementsType.UnsignedShort, corners, start);
                Gpu.Count(call.Count / 3);
                continue;
            }
            Gpu.BindArray(mesh.Array);
            if (call.Bones >= 0)
                gl.BindBufferRange(BufferTargetARB.UniformBuffer, 1, boneStream!.Id, bonesAt + call.Bones * 16, GpuProgram.BonesMost * 48);
            gl.BindBuffer(BufferTargetARB.ArrayBuffer, placeStream!.Id);
            for (uint r = 0; r < 3; r++) gl.VertexAttribPointer(8 + r, 4, VertexAttribPointerType.Float, false, 48, (void*)(placesAt + call.Places * 16 + r * 16));
            var kind = mesh.IsSmall ? DrawElementsType.UnsignedShort : DrawElementsType.UnsignedInt;
            void* first = (void*)(call.First * (mesh.IsSmall ? 2 : 4));
            if (isFirst)
            {
                gl.DrawElementsInstanced(PrimitiveType.Triangles, 3, kind, first, 1);
                shader.Program(variant, isSkinned).Take(call.Material);
            }
            int portion = Math.Max(1, Pace.Portion / Math.Max(1, call.Count / 3));
            if (call.Copies <= portion || !Pace.IsInPortions)
            {
                gl.DrawElementsInstanced(PrimitiveType.Triangles, (uint)call.Count, kind, first, (uint)call.Copies);
                Gpu.Count(call.Count / 3 * call.Copies);
                continue;
            }
            for (int done = 0; done < call.Copies; done += portion)
            {
                if (done > 0)
                    for (uint r = 0; r < 3; r++) gl.VertexAttribPointer(8 + r, 4, VertexAttribPointerType.Float, false, 48, (void*)(placesAt + call.Places * 16 + done * 48 + r * 16));
                int n = Math.Min(portion, call.Copies - done);
                gl.DrawElementsInstanced(PrimitiveType.Triangles, (uint)call.Count, kind, first, (uint)n);
                Gpu.Count(call.Count / 3 * n);
            }
        }
    }
}
