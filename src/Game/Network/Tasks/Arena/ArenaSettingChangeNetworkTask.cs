namespace Zorv.Network;

/// <summary>The ground on which the player is attacked.</summary>
public sealed class ArenaSettingChangeNetworkTask : SessionTask<ArenaSettingChangeRequest, ArenaSettingChangeResponse>
{
    public ArenaSettingChangeRequest Req { get; set; } = new();

    protected override ArenaSettingChangeRequest BuildRequest() => Req;
}
