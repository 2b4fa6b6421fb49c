using SkiaSharp;

namespace Engine;

// filled by the stage
public sealed class Catalogue
{
    public void Template(string path, Func<Node> make) { }
    public void Scene(string name, Action build) { }                                      // the first one registered has index 0: "Initialization"
    public void Asset<T>(string path, Func<T> make) where T : EngineObject { }
    public void Picture(string path, int width, int height, Action<SKCanvas> paint) { }   // baked
    public void Shape(string path, Func<Mesh> make) { }                                   // baked
    public void Sound(string path, float seconds, Func<double, (float left, float right)> sample) { }  // baked to Ogg Vorbis
    public void Baked(int version) { }                                                    // raise to have this module's assets baked again
}

public abstract class StageModule
{
    public abstract void Register(Catalogue catalogue);
}
