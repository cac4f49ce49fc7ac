using System.Numerics;

namespace Zorv.Presentation;

/// <summary>
/// Flies straight from one place to another and goes back to its pool. Its sender says between which places, and how long.
/// </summary>
public sealed class ProjectileVisual : Behaviour
{
    public Projectile? Projectile { get; private set; }

    public bool isArrive { get; private set; }

    public Vector3 StartPosition { get; set; }

    public Vector3 EndPosition { get; set; }

    /// <summary>Seconds.</summary>
    public float Duration { get; set; }

    private float Timer;

    public void Initialize(Projectile? projectile)
    {
        Projectile = projectile;
        isArrive = false;
        Timer = 0;
    }

    protected override void Update()
    {
        if (isArrive)
            return;
        Timer += Time.Delta;
        Transform.Position = Vector3.Lerp(StartPosition, EndPosition, Duration > 0 ? Math.Clamp(Timer / Duration, 0, 1) : 1);
        if (Duration <= Timer)
            Arrive();
    }

    public void Arrive()
    {
        Projectile = null;
        isArrive = true;
        ProjectilePool.Instance.Restore(this);
    }
}

public sealed class ProjectilePool : MonoSingleton<ProjectilePool>
{
    private PoolContainer<string, ProjectileVisual> projectilePool = null!;

    protected override void OnCreate() => MakePool();

    /// <summary>Also those that fly just now are gone.</summary>
    public void Initialize()
    {
        projectilePool.ForceAllDestroyChilds();
        MakePool();
    }

    /// <summary>Names follow the folder's directly, so they begin with a stroke.</summary>
    private void MakePool() => projectilePool = new PoolContainer<string, ProjectileVisual>("Projectile", Transform);

    public void CreateProjectileCache(string projectileName, int size) => projectilePool.CreateCache(projectileName, size);

    /// <summary>A name without a template never calls back.</summary>
    public void GetProjectile(string name, Action<ProjectileVisual> callback) =>
        TaskManager.Instance.StartRoutine(projectilePool.GetObject(name, projectile =>
    {
        // By it, it finds its way back.
        projectile.SceneObject.Name = name;
        callback(projectile);
    }));

    public void Restore(ProjectileVisual projectile) => projectilePool.AddObject(projectile.Name, projectile);
}
