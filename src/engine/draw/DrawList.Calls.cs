namespace Engine;

/// <summary>From things in order to calls: copies of meshes, or corners written anew for this picture.</summary>
sealed partial class DrawList
{
    void Make(Key[] keys, int start, int n, bool goesOn)
    {
        ref var a = ref items[keys[start].Index];
        if (a.Mesh is null) { Write(keys, start, n); return; }
        var sent = a.Mesh.Sent();
        int triangles = a.Count / 3, portion = Gpu.IsSoftware ? Math.Max(1, Gpu.Portion / Math.Max(1, triangles)) : n;
        for (int done = 0; done < n; done += portion)
        {
            int these = Math.Min(portion, n - done), at = placeCount / 3;
            if (a.Skin is null)
                for (int i = 0; i < these; i++) AddRows(ref places, ref placeCount, items[keys[start + done + i].Index].Place);
            if (!goesOn || (Gpu.IsSoftware && calls[callCount - 1].Triangles + triangles * these > Gpu.Portion))
            {
                Next() = new() { Material = a.Material, Mesh = a.Mesh, Array = sent.Array, IsSmall = sent.IsSmall, First = copyCount, Bones = -1,
                    IsMirrored = a.IsMirrored };
                if (a.Skin is not null) calls[callCount - 1].Bones = Skeleton(a.Skin);
            }
            goesOn = true;
            ref var call = ref calls[callCount - 1];
            if (a.Skin is not null) call.Holds = Math.Max(call.Holds, a.Mesh.Holds);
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

    // Neighbours with one material become one call.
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

    /// <summary>Corners from a hand of their own, after all others.</summary>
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
        Next() = new() { Material = material, First = from, Count = soup.TriangleCount - from, Triangles = (soup.TriangleCount - from) / 3,
            Base = soup.Base, Bones = -1 };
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

    // Body, mane and armour of one horse share their bones.
    int Skeleton(SkinRenderer it)
    {
        var rest = it.Mesh!.Rest!;
        foreach (var (b, r, start) in skeletons)
            if (ReferenceEquals(b, it.Bones) && ReferenceEquals(r, rest)) return start;
        boneCount = (boneCount + 15) / 16 * 16;      // blocks begin at multiples of 256 bytes
        int at = boneCount, n = Math.Min(Math.Min(rest.Length, it.Bones.Length), GpuProgram.BonesMost);
        for (int i = 0; i < n; i++)
            AddRows(ref bones, ref boneCount, it.Bones[i].IfExists() is { } bone ? rest[i] * bone.ToWorldMatrix : it.Node.ToWorldMatrix);
        skeletons.Add((it.Bones, rest, at));
        return at;
    }
}
