namespace Engine;

/// <summary>Turns sorted items into draw calls: instanced meshes, or vertices written anew in each frame.</summary>
sealed partial class DrawList
{
    void AddInstanced(SortKey[] keys, int start, int n, bool continuesCall)
    {
        ref var a = ref items[keys[start].Index];
        if (a.Mesh is null) { AddDynamic(keys, start, n); return; }
        var gpuMesh = a.Mesh.Upload();
        int triangles = a.IndexCount / 3, maxInstances = Gpu.IsSoftware ? Math.Max(1, Gpu.FlushInterval / Math.Max(1, triangles)) : n;
        for (int done = 0; done < n; done += maxInstances)
        {
            int instanceCount = Math.Min(maxInstances, n - done), baseInstance = instanceDataCount / 3;
            if (a.Skin is null)
                for (int i = 0; i < instanceCount; i++) AddRows(ref instanceData, ref instanceDataCount, items[keys[start + done + i].Index].WorldMatrix);
            if (!continuesCall || (Gpu.IsSoftware && calls[callCount - 1].TriangleCount + triangles * instanceCount > Gpu.FlushInterval))
            {
                AddCall() = new() { Material = a.Material, Mesh = a.Mesh, VertexArray = gpuMesh.VertexArray, HasShortIndices = gpuMesh.HasShortIndices,
                    First = commandCount, FirstBone = -1,
                    IsMirrored = a.IsMirrored };
                if (a.Skin is not null) calls[callCount - 1].FirstBone = AddSkeleton(a.Skin);
            }
            continuesCall = true;
            ref var call = ref calls[callCount - 1];
            if (a.Skin is not null) call.BonesPerVertex = Math.Max(call.BonesPerVertex, a.Mesh.BonesPerVertex);
            call.Count++;
            call.TriangleCount += triangles * instanceCount;
            if (commandCount == commands.Length) Array.Resize(ref commands, commandCount * 2);
            commands[commandCount++] = new() { IndexCount = a.IndexCount, InstanceCount = instanceCount, FirstIndex = gpuMesh.FirstIndex + a.FirstIndex,
                BaseVertex = gpuMesh.BaseVertex, BaseInstance = baseInstance };
        }
    }

    void AddDynamic(SortKey[] keys, int start, int n)
    {
        for (int i = 0; i < n; i++)
        {
            ref var a = ref items[keys[start + i].Index];
            int from = BeginBatch(), firstVertex = batch.VertexCount;
            a.Owner.WriteVertices(batch, View, a.FirstIndex);
            batch.ApplyTint(firstVertex, a.Material);
            EndBatch(from, a.Material);
        }
    }

    // Merges neighbors with the same material into one draw call.
    void AddBatched(int start, int n)
    {
        int from = BeginBatch();
        var material = items[transparent[start].Index].Material;
        for (int i = start; i < start + n; i++)
        {
            ref var a = ref items[transparent[i].Index];
            if (!batch.HasRoom(a.Mesh?.Positions.Length ?? 20000))
            {
                EndBatch(from, material);
                from = BeginBatch();
            }
            int firstVertex = batch.VertexCount;
            if (a.Mesh is null) a.Owner.WriteVertices(batch, View, a.FirstIndex);
            else batch.AddMesh(a.Mesh, a.FirstIndex, a.IndexCount, a.WorldMatrix);
            batch.ApplyTint(firstVertex, a.Material);
        }
        EndBatch(from, material);
    }

    /// <summary>Adds vertices written by a callback, after all others.</summary>
    internal void AddCustom(Material material, Action<DynamicBatch> writeVertices)
    {
        int from = BeginBatch();
        writeVertices(batch);
        EndBatch(from, material);
    }

    int BeginBatch()
    {
        batch.BaseVertex = batch.VertexCount;
        return batch.IndexCount;
    }

    void EndBatch(int from, Material material)
    {
        if (batch.IndexCount == from) return;
        AddCall() = new() { Material = material, First = from, Count = batch.IndexCount - from, TriangleCount = (batch.IndexCount - from) / 3,
            BaseVertex = batch.BaseVertex, FirstBone = -1 };
    }

    ref DrawCall AddCall()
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

    // Body, mane and armor of one horse share their bones.
    int AddSkeleton(SkinRenderer it)
    {
        var inverseBindPoses = it.Mesh!.InverseBindPoses!;
        foreach (var (b, r, start) in skeletons)
            if (ReferenceEquals(b, it.Bones) && ReferenceEquals(r, inverseBindPoses)) return start;
        boneDataCount = (boneDataCount + 15) / 16 * 16;  // uniform blocks start at multiples of 256 bytes
        int at = boneDataCount, n = Math.Min(Math.Min(inverseBindPoses.Length, it.Bones.Length), GpuProgram.MaxBones);
        for (int i = 0; i < n; i++)
            AddRows(ref boneData, ref boneDataCount, it.Bones[i].IfExists() is { } bone ? inverseBindPoses[i] * bone.ToWorldMatrix : it.Node.ToWorldMatrix);
        skeletons.Add((it.Bones, inverseBindPoses, at));
        return at;
    }
}
