/*
 * Asks for the server's build versions and stores them in static fields of GameMain.
 */
namespace Zorv.Network;

public sealed class SystemVersionMessage : NetworkResponseMessage;

public sealed class SystemVersionNetworkTask : SessionTask<SystemVersionRequest, SystemVersionResponse>
{
    protected override SystemVersionRequest BuildRequest() => new();

    protected override void Apply(SystemVersionResponse answer)
    {
        GameMain.ServerBuild_Current = answer.CurrentVersion;
        GameMain.ServerBuild_Minimum = answer.MinimumVersion;
        GameMain.ServerBuild_IsDev = answer.IsDevelopment;
        GameMain.ServerBuild_UpdateRequired = false;
    }

    /// <summary>
    /// Carries only the error; the versions are read from GameMain, and a refusal leaves the values
    /// there as they were.
    /// </summary>
    protected override BaseMessage Ended(WebAPIErrorCode error, SystemVersionResponse? answer) =>
        new SystemVersionMessage { Error = error };
}
