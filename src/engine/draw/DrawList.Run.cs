using Silk.NET.OpenGL;

namespace Engine;

/// <summary>Hands the calls over to the graphics driver.</summary>
sealed unsafe partial class DrawList
{
    GpuStream? placeStream, boneStream, cornerStream, triangleStream, copyStream;
    Gpu.Handle? soupArray;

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
        placeStream = new(BufferTargetARB.ArrayBuffer, 1 << 18);
        boneStream = new(BufferTargetARB.UniformBuffer, 1 << 18);
        cornerStream = new(BufferTargetARB.ArrayBuffer, 1 << 18);
        triangleStream = new(BufferTargetARB.ElementArrayBuffer, 1 << 16);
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
            if (Rehearsal.HidesLateness && !call.Material.CanBeDrawn) continue;
            var shader = call.Material.Shader;
            Gpu.Set(shader.Blend);
            Gpu.Set(!call.IsMirrored || shader.Cull == Cull.None ? shader.Cull : shader.Cull == Cull.Back ? Cull.Front : Cull.Back);
            Gpu.SetDepth(shader.WritesDepth, shader.TestsDepth);
            bool isSoup = call.Mesh is null;
            Gpu.BindArray(isSoup ? soupArray!.Id : call.Array);
            if (call.Bones >= 0) Gpu.Gl.BindBufferRange(BufferTargetARB.UniformBuffer, 1, boneStream!.Id, bonesAt + call.Bones * 16, GpuProgram.BonesMost * 48);
            int variant = call.Material.Variant | shader.WeatherWord, rare = variant | shader.RareWord | shader.WetWord;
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
            gl.DrawElementsInstancedBaseVertex(PrimitiveType.Triangles,
                isTrial ? 3 : (uint)it.Corners, kind, (void*)(it.First * (call.IsSmall ? 2 : 4)), isTrial ? 1 : (uint)it.Count, it.Base);
        }
    }

    void PointAt(int place)
    {
        for (uint r = 0; r < 3; r++) Gpu.Gl.VertexAttribPointer(8 + r, 4, VertexAttribPointerType.Float, false, 48, (void*)(placesAt + place * 48 + r * 16));
    }
}
