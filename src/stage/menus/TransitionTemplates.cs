namespace Velmora.Stage;

/// <summary>Transitions between the menus: through clouds and sky to the great tree, past a hedge of flowers to the trophies.</summary>
sealed class TransitionTemplates : StageModule
{
    const string Sky = "Textures/Transition/Sky", Clouds = "Textures/Transition/Clouds", Hedge = "Textures/Transition/Hedge";
    const int SkyWidth = 1366, Height = 768;
    const float Width = 2600, HalfScreen = 384, EndDistance = 1152, PictureZ = -95, ViewerZ = -2500;  // ViewerZ: the fairy looks there, so that her face shows

    public override void Register(AssetRegistry registry)
    {
        registry.AddTexture(Sky, SkyWidth, Height, PaintSky);
        registry.AddTexture(Clouds, 1024, 256, canvas =>
        {
            using var soft = SkiaSharp.SKMaskFilter.CreateBlur(SkiaSharp.SKBlurStyle.Normal, 2.5f);
            using var softer = SkiaSharp.SKMaskFilter.CreateBlur(SkiaSharp.SKBlurStyle.Normal, 11);
            for (int row = 0; row < 4; row++)      // three rows share one gradient, so that no puff stands out; a few in front have their own
                for (int i = -1; i <= 16; i++)
                {
                    int number = (i + 16) % 16;
                    if (row == 3 && number % 3 > 0) continue;
                    float r = (row == 3 ? 30 : 46) + 24 * Hash(number + row * 31), x = i * 64 + row * 21, y = 128 + ((float[])[34, -34, 0, -18])[row];
                    using var puff = row == 3
                        ? Paints.VerticalGradient(y - r, y + r, (0, Paints.FromRgb(0xFFFFFF)), (0.7f, Paints.FromRgb(0xFFFFFF, 0)))
                        : Paints.VerticalGradient(40, 240, (0, Paints.FromRgb(0xFFFFFF)), (0.45f, Paints.FromRgb(0xF6F2FE)), (1, Paints.FromRgb(0xCFC6EE)));
                    puff.MaskFilter = row == 3 ? softer : soft;
                    canvas.DrawCircle(x, y, r, puff);
                }
        });
        registry.AddTexture(Hedge, 1024, 256, canvas =>
        {
            for (int i = 0; i < 330; i++)
            {
                float x = 1024 * Hash(i), y = 128 + (Hash(i + 500) - 0.5f) * 150, angle = 360 * Hash(i + 900), length = 46 + 22 * Hash(i + 70);
                int color = ((int[])[0x4F9A4A, 0x6CB454, 0x8CC862, 0x3F8450])[i & 3];
                for (int side = -1; side <= 1; side++) Panels.Leaf(canvas, x + side * 1024, y, angle, length, color);
            }
            for (int i = 0; i < 18; i++)
            {
                float y = 128 + (Hash(i + 40) - 0.5f) * 110;
                int color = ((int[])[0xFF9FCA, 0xFFF4F8, 0xFFC86A])[i % 3];
                Icons.Draw(canvas, "petal", 28 + i * 57, y, 18 + 7 * Hash(i), color, color);
            }
        });
        registry.AddTemplate(TreetopView.TRANSITION_PREFAB_PATH, SkyTransition);
        registry.AddTemplate(TrophyMenuView.TROPHY_MENU_TRANSITION_PREFAB_PATH, HedgeTransition);
    }

    // One screen of sky: far clouds, near clouds, petals in the wind. It tiles in all directions.
    static void PaintSky(SkiaSharp.SKCanvas canvas)
    {
        using var air = Paints.VerticalGradient(0, Height, (0, Paints.FromRgb(0x8CC8F4)), (0.5f, Paints.FromRgb(0xC4E4FA)), (1, Paints.FromRgb(0x8CC8F4)));
        canvas.DrawRect(0, 0, SkyWidth, Height, air);
        SkyColors near = new(0, 0, 0, 0xFFFFFF, 0xB8BEEC, false), far = near with { Cloud = 0xE0F0FD, CloudBase = 0xB4D4F4 };
        foreach (var (x, y, size, colors) in ((float, float, float, SkyColors)[])[(90, 60, 0.55f, far), (700, 130, 0.7f, far),
            (1180, 330, 0.6f, far), (420, 420, 0.5f, far),
            (860, 640, 0.65f, far), (330, 240, 1.55f, near), (1120, 190, 1.05f, near), (800, 480, 1.35f, near), (160, 640, 1.2f, near), (1250, 720, 1.7f, near)])
            PaintTiled(() => SkyTexture.Cloud(canvas, x, y, size, colors, false, (int)(x + y)));
        for (int i = 0; i < 14; i++)
            PaintTiled(() => Panels.Leaf(canvas, SkyWidth * Hash(i + 300), Height * Hash(i + 400), 360 * Hash(i + 500),
                17 + 13 * Hash(i + 600), ((int[])[0xFF8CBE, 0xFFB4D4, 0xFFF0F6])[i % 3], hasVein: false));

        void PaintTiled(Action paint)
        {
            for (int x = -1; x <= 1; x++)
                for (int y = -1; y <= 1; y++)
                {
                    canvas.Save();
                    canvas.Translate(x * SkyWidth, y * Height);
                    paint();
                    canvas.Restore();
                }
        }
    }

    static Node CreateNode(Node parent, string name, float y, float z = 0) => new(name, parent) { LocalPosition = V(0, y, z) };

    static MeshRenderer Band(Node parent, string name, string texturePath, float y, float z, float height, float columns, float rows = 1)
    {
        var it = Ui.Quad(CreateNode(parent, name, y, z));
        it.Node.LocalScale = V(Width, height, 1);
        var texture = Resources.LoadRequired<Texture>(texturePath)!;
        texture.Repeats = true;
        it.SharedMaterial!.Texture = texture;
        it.SharedMaterial.TextureScale = new(columns, rows);
        return it;
    }

    // Creates both ends, each with a quad for the screenshot of the screen where the transition begins.
    static void SetEnds(BaseTransitionController it, float distance)
    {
        (it.m_UpwardTarget, it.m_DownwardTarget) = (CreateNode(it.Node, "Up", distance, ViewerZ), CreateNode(it.Node, "Down", -distance, ViewerZ));
        it.m_UpwardScreenshotRenderer = PopupBackdrop.Quad(CreateNode(it.Node, "UpPicture", distance), "Picture", PictureZ + 1);
        it.m_DownwardScreenshotRenderer = PopupBackdrop.Quad(CreateNode(it.Node, "DownPicture", -distance), "Picture", PictureZ + 1);
    }

    static Node SkyTransition()
    {
        var root = new Node("TransitionController");
        var it = root.Add<TransitionController>();
        SetEnds(it, EndDistance);
        it.m_TransitionTarget = CreateNode(root, "Middle", 0);
        it.m_HorizontalScrollSpeed = 60;
        it.m_ScrollController = new Node("Sky", root).Add<ParallaxScrollController>();
        it.m_ScrollController.m_VerticalTextureTiling = 2;                                  // one screen's height for each repeat
        float height = 2 * (EndDistance - HalfScreen);
        var sky = Band(it.m_ScrollController.Node, "Air", Sky, 0, PictureZ, height, Width / it.m_ScrollController.ScrollWidth,
            height / it.m_ScrollController.ScrollHeight);
        it.m_ScrollController.m_ParallaxScrollers = [sky.Node.Add<ParallaxTextureScroller>()];

        // first the clouds cover the edge between a screen and the sky, then they move into the sky
        const float edge = EndDistance - HalfScreen, shift = 195;
        (it.m_UpwardOverlayInTarget, it.m_UpwardOverlayOutTarget) = (CreateNode(root, "UpIn", edge), CreateNode(root, "UpOut", edge - shift));
        (it.m_DownwardOverlayInTarget, it.m_DownwardOverlayOutTarget) = (CreateNode(root, "DownIn", -edge), CreateNode(root, "DownOut", shift - edge));
        it.m_UpwardOverlay = Band(root, "UpClouds", Clouds, edge, PictureZ - 2, 360, 2.2f).Node;
        it.m_DownwardOverlay = Band(root, "DownClouds", Clouds, -edge, PictureZ - 3, 360, 2.2f).Node;
        it.m_ProgressionShaderController = GladeAtmosphere.AddStageColors(root, 2, "Air", "Clouds");
        // flattened, since there is little room between sky and camera
        it.m_FairyAnchor = new Node("Fairy", root) { LocalPosition = V(190, 0, -145), LocalScale = V(1, 1, 0.3f) };
        Ui.Finish(root);
        return root;
    }

    static Node HedgeTransition()
    {
        var root = new Node("TrophyTransitionController");
        var it = root.Add<TrophyTransitionController>();
        SetEnds(it, HalfScreen);
        it.m_TransitionPanel = CreateNode(root, "Panel", 0, PictureZ - 2);
        it.m_TransitionRenderer = Band(it.m_TransitionPanel, "Hedge", Hedge, 0, 0, 330, 2.2f);
        Ui.Finish(root);
        return root;
    }
}
