/*
 * Ties a popup's subscriptions to the time it is enabled: OnEnable calls Listen and OnDisable
 * calls Ignore, both only when there is a platform service. A subclass must take off in Ignore
 * just what it added in Listen.
 */
namespace Zorv.Screens;

/// <summary>A popup that hears the platform's answers while it is open.</summary>
public abstract class PlatformPopup : UIBase
{
    protected static PlatformService? Service => PlatformServiceManager.Instance.CurrentPlatformService;

    protected abstract void Listen(PlatformService service);

    protected abstract void Ignore(PlatformService service);

    protected override void OnEnable()
    {
        base.OnEnable();
        if (Service is PlatformService service)
            Listen(service);
    }

    protected override void OnDisable()
    {
        // Service goes through the manager's Instance, so IsAlive has to be asked first.
        if (PlatformServiceManager.IsAlive && Service is PlatformService service)
            Ignore(service);
        base.OnDisable();
    }
}
