using Silk.NET.OpenGL;

namespace Engine;

/// <summary>Submits the draw calls to the graphics driver.</summary>
sealed unsafe partial class DrawList
{
    StreamBuffer? instanceStream, boneStream, vertexStream, indexStream, commandStream;
    Gpu.Handle? batchVertexArray;

    internal void Upload()
    {
        if (batchVertexArray is not { IsValid: true }) CreateStreams();
        const int block = GpuProgram.MaxBones * 3;
        if (boneDataCount > 0 && boneData.Length < boneDataCount + block) Array.Resize(ref boneData, boneDataCount + block);
        instanceOffset = UploadStream(instanceStream!, instanceData, instanceDataCount, 16);
        commandOffset = Gpu.SupportsMultiDraw ? UploadStream(commandStream!, commands, commandCount, 4) : 0;
        boneOffset = UploadStream(boneStream!, boneData, boneDataCount > 0 ? boneDataCount + block : 0, 256);
        vertexOffset = UploadStream(vertexStream!, batch.Vertices, batch.VertexCount, GpuVertex.Size);
        Gpu.BindVertexArray(batchVertexArray!.Id);
        indexOffset = UploadStream(indexStream!, batch.Indices, batch.IndexCount, 4);
    }
    int instanceOffset, commandOffset, boneOffset, vertexOffset, indexOffset;

    static int UploadStream<T>(StreamBuffer stream, T[] data, int n, int align) where T : unmanaged
    {
        if (n == 0) return 0;
        fixed (T* p = data) return stream.Add(p, n * sizeof(T), align);
    }

    void CreateStreams()
    {
        var gl = Gpu.Gl;
        batchVertexArray = new(GpuResourceType.VertexArray, gl.GenVertexArray());
        Gpu.BindVertexArray(batchVertexArray.Id);
        instanceStream = new(BufferTargetARB.ArrayBuffer, 1 << 18);
        boneStream = new(BufferTargetARB.UniformBuffer, 1 << 18);
        vertexStream = new(BufferTargetARB.ArrayBuffer, 1 << 18);
        indexStream = new(BufferTargetARB.ElementArrayBuffer, 1 << 16);
        commandStream = new(BufferTargetARB.DrawIndirectBuffer, 1 << 16);
        gl.BindBuffer(BufferTargetARB.ArrayBuffer, vertexStream.Id);
        GpuVertex.SetAttributes();
        gl.EnableVertexAttribArray(11);
        gl.VertexAttribPointer(11, 1, VertexAttribPointerType.Short, true, GpuVertex.Size, (void*)18);
        gl.BindBuffer(BufferTargetARB.ElementArrayBuffer, indexStream.Id);
        gl.VertexAttrib4(8, 1f, 0, 0, 0);            // identity for vertices without instance data
        gl.VertexAttrib4(9, 0f, 1, 0, 0);
        gl.VertexAttrib4(10, 0f, 0, 1, 0);
    }

    internal void Submit(int from, int to)
    {
        for (int i = from; i < to; i++)
        {
            ref var call = ref calls[i];
            if (ShaderWarmup.SkipsMissingTextures && !call.Material.IsReady) continue;
            var shader = call.Material.Shader;
            Gpu.Set(shader.Blend);
            Gpu.Set(!call.IsMirrored || shader.Cull == CullMode.None ? shader.Cull : shader.Cull == CullMode.Back ? CullMode.Front : CullMode.Back);
            Gpu.SetDepth(shader.WritesDepth, shader.TestsDepth);
            bool isBatch = call.Mesh is null;
            Gpu.BindVertexArray(isBatch ? batchVertexArray!.Id : call.VertexArray);
            if (call.FirstBone >= 0) Gpu.Gl.BindBufferRange(BufferTargetARB.UniformBuffer, 1, boneStream!.Id, boneOffset + call.FirstBone * 16,
                GpuProgram.MaxBones * 48);
            int variant = call.Material.Variant | shader.WeatherKeyword, rareVariant = variant | shader.RareKeyword | shader.WetKeyword;
            if (rareVariant != variant && !shader.HasProgram(rareVariant, call.BonesPerVertex))  // one triangle now: a rare variant must not stall the game later
            {
                shader.GetProgram(rareVariant, call.BonesPerVertex).Apply(call.Material, null, isBatch);
                Draw(call, true);
            }
            shader.GetProgram(variant, call.BonesPerVertex).Apply(call.Material, null, isBatch);
            Draw(call, false);
            Gpu.CountDraw(call.TriangleCount);
        }
    }

    void Draw(in DrawCall call, bool isWarmup)
    {
        var gl = Gpu.Gl;
        if (call.Mesh is null)
        {
            gl.DrawElementsBaseVertex(PrimitiveType.Triangles, isWarmup ? 3 : (uint)call.Count, DrawElementsType.UnsignedShort,
                (void*)(indexOffset + call.First * 2), vertexOffset / GpuVertex.Size + call.BaseVertex);
            return;
        }
        var indexType = call.HasShortIndices ? DrawElementsType.UnsignedShort : DrawElementsType.UnsignedInt;
        gl.BindBuffer(BufferTargetARB.ArrayBuffer, instanceStream!.Id);
        if (Gpu.SupportsMultiDraw && call.Count > 1 && !isWarmup)
        {
            SetInstanceOffset(0);
            gl.BindBuffer(BufferTargetARB.DrawIndirectBuffer, commandStream!.Id);
            gl.MultiDrawElementsIndirect(PrimitiveType.Triangles, indexType, (void*)(commandOffset + call.First * DrawCommand.Size), (uint)call.Count, 0);
            return;
        }
        for (int i = 0; i < (isWarmup ? 1 : call.Count); i++)
        {
            if (i > 0) Gpu.DrawCalls++;
            ref var it = ref commands[call.First + i];
            SetInstanceOffset(it.BaseInstance);
            gl.DrawElementsInstancedBaseVertex(PrimitiveType.Triangles,
                isWarmup ? 3 : (uint)it.IndexCount, indexType, (void*)(it.FirstIndex * (call.HasShortIndices ? 2 : 4)),
                isWarmup ? 1 : (uint)it.InstanceCount, it.BaseVertex);
        }
    }

    void SetInstanceOffset(int instance)
    {
        for (uint r = 0; r < 3; r++) Gpu.Gl.VertexAttribPointer(8 + r, 4, VertexAttribPointerType.Float, false, 48,
            (void*)(instanceOffset + instance * 48 + r * 16));
    }
}
