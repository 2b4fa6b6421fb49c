namespace Velmora.Tests.Engine;

public class BakedTests
{
    sealed class Slow(string path) : StageModule
    {
        public int Made;

        public override void Register(Catalogue c)
        {
            c.Picture(path, 3, 2, canvas => { Made++; canvas.Clear(new SkiaSharp.SKColor(10, 200, 30)); });
            c.Shape(path, () =>
            {
                Made++;
                var mesh = (Mesh)EngineObject.Copy(Mesh.Quad);
                mesh.Parts = [(0, 3), (3, 3)];
                mesh.Skin = [.. mesh.Points.Select(p => (new Vector4(1, 2, 3, 4), new Vector4(p, 1)))];
                mesh.Rest = [Matrix4x4.CreateTranslation(1, 2, 3)];
                return mesh;
            });
            c.Sound(path, 0.1f, t => { Made++; return ((float)Math.Sin(t * 440), 0.25f); });
        }
    }

    [Fact]
    public void What_took_long_is_made_once_for_all_runs()
    {
        string path = "Test/" + Guid.NewGuid();
        for (int run = 0; ; run++)
        {
            var stage = new Slow(path);
            using var game = Headless.Start(it => it.Stage = [stage]);
            var picture = Resources.Load<Texture>(path)!;
            var mesh = Resources.Load<Mesh>(path)!;
            var sound = Resources.Load<Sound>(path)!;

            Assert.Equal((3, 2, new Color32(10, 200, 30)), (picture.Width, picture.Height, picture.Pixels[5]));
            Assert.Equal(Mesh.Quad.Points, mesh.Points);
            Assert.Equal([(0, 3), (3, 3)], mesh.Parts!);
            Assert.Equal(new Vector4(1, 2, 3, 4), mesh.Skin![3].bones);
            Assert.Equal(new Vector3(1, 2, 3), mesh.Rest![0].Translation);
            Assert.Equal(0.1f, sound.Length, 3);
            if (run > 0 && stage.Made == 0) return;              // the files are written by a worker
            Assert.True(run < 100, "still made anew");
            Thread.Sleep(20);
        }
    }

    [Fact]
    public void Sounds_survive_being_packed()
    {
        using var game = Headless.Start();
        var made = Sound.Made(0.5f, t => ((float)Math.Sin(t * 440 * Math.Tau) * 0.5f, 0));
        var packed = Sound.From(SoundFile.Ogg(made));
        packed.WaitUntilReady();
        Assert.Equal((made.Samples, made.Rate, made.Channels), (packed.Samples, packed.Rate, packed.Channels));
        double off = 0;
        for (int i = 0; i < made.Pcm!.Length; i++) off += Math.Abs(made.Pcm[i] - packed.Pcm![i]);
        Assert.InRange(off / made.Pcm.Length, 0, 300);
    }
}
