using System.Numerics;

namespace Zorv.Ui;

/// <summary>
/// Shows a model in the picture beside it. The model stands on a stage of its own, before a camera of its own: drawn among the
/// widgets it would be cut by what lies behind it and show through every popup above.
/// </summary>
public sealed class ModelStage : Behaviour
{
    /// <summary>Between two stages, in metres.</summary>
    private const float Apart = 100;

    private const float Lens = 24;

    private static int stages;

    private SceneObject? stage, model;
    private Camera camera = null!;
    private Texture? view;
    private int latest;

    /// <summary>Degrees from the model's front to where the camera stands.</summary>
    public float Turn = 28;

    /// <summary>Degrees by which the camera looks down.</summary>
    public float Fall = 14;

    /// <summary>Room around the model, as a share of its size.</summary>
    public float Air = 0.05f;

    protected override void OnCreate()
    {
        stage = new SceneObject(nameof(ModelStage), UIManager.Instance.Transform) { Layer = Layer.Showcase };
        stage.Transform.LocalPosition = new Vector3(Apart * ++stages, 0, 0);
        camera = new SceneObject("Camera", stage.Transform).AddComponent<Camera>();
        camera.CullingMask = Layers.Mask(Layers.NameOf(Layer.Showcase));
        camera.FieldOfView = Lens;
        camera.Far = Apart / 2;
        camera.Background = default;
        camera.PostProcessing = false;
        camera.Depth = -1;
    }

    protected override void OnEnable()
    {
        var picture = GetComponent<Picture>()!;
        view = Texture.Target(Math.Max(1, (int)picture.Width), Math.Max(1, (int)picture.Height), TextureKind.SmoothTarget);
        picture.Texture = camera.TargetTexture = view;
        stage!.SetActive(true);
    }

    protected override void OnDisable()
    {
        if (stage != null)
            stage.SetActive(false);
        if (GetComponent<Picture>() is Picture picture)
            picture.Texture = null;
        DestroyNow(view);
        view = null;
    }

    protected override void OnDestroy()
    {
        if (stage != null)
            Destroy(stage);
    }

    /// <summary>
    /// The latest call wins, whichever model arrives first. `offset` moves it from the middle of the picture; `tint` dims what isn't there
    /// yet.
    /// </summary>
    public void Show(string address, Vector3 offset = default, Color? tint = null)
    {
        Clear();
        var mine = latest;
        ResourceService.LoadAsync<Template>(address, template =>
        {
            if (template == null || stage == null || mine != latest)
                return;
            model = template.Create(stage.Transform);
            model.SetLayerOfTree(stage.Layer);
            if (tint is Color color)
                Dim(model, color);
            if (model.GetComponentInChildren<Animator>() is Animator animator)
                animator.Play("Idle");
            Face(Bounds(model));
            model.Transform.LocalPosition += offset;
        });
    }

    public void Clear()
    {
        latest++;
        if (model != null)
            Destroy(model);
        model = null;
    }

    /// <summary>The colour of the renderer, not of its material: others wear that, too.</summary>
    private static void Dim(SceneObject model, Color color)
    {
        foreach (var part in model.GetComponentsInChildren<MeshRenderer>())
            part.Color = color;
        foreach (var sparks in model.GetComponentsInChildren<ParticleEffect>())
            sparks.SceneObject.SetActive(false);
    }

    private static Box3 Bounds(SceneObject model)
    {
        Box3? all = null;
        foreach (var part in model.GetComponentsInChildren<MeshRenderer>())
            if (part.Mesh is { Bounds: var box })
                for (var corner = 0; corner < 8; corner++)
                {
                    var at = part.Transform.ToWorld(new((corner & 1) == 0 ? box.Min.X : box.Max.X,
                        (corner & 2) == 0 ? box.Min.Y : box.Max.Y, (corner & 4) == 0 ? box.Min.Z : box.Max.Z));
                    all = (all ?? new Box3(at, at)).With(new Box3(at, at));
                }
        return all ?? new Box3(model.Transform.Position, model.Transform.Position + Vector3.One);
    }

    private void Face(Box3 box)
    {
        var (turn, fall) = (Turn * MathF.PI / 180, Fall * MathF.PI / 180);
        var away = box.Size.Length() / 2 * (1 + Air) / MathF.Sin(Lens * MathF.PI / 360);
        camera.Transform.Position = box.Center
            + away * new Vector3(MathF.Sin(turn) * MathF.Cos(fall), MathF.Sin(fall), MathF.Cos(turn) * MathF.Cos(fall));
        camera.Transform.LookAt(box.Center);
    }
}
