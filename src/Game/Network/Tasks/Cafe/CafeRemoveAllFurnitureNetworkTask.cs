/*
 * Clears the furniture, tells listeners to rebuild the whole furnishing, and resets the camera.
 */
namespace Zorv.Network;

/// <summary>Empties the cafe.</summary>
public sealed class CafeRemoveAllFurnitureNetworkTask : CafeTask<CafeRemoveAllFurnitureRequest, CafeRemoveAllFurnitureResponse>
{
    protected override CafeRemoveAllFurnitureRequest BuildRequest() => new();

    protected override void Apply(CafeRemoveAllFurnitureResponse answer)
    {
        Account.CafeInfo.SyncCafeInfo(answer.CafeDB, true);
        Tell(new CafeInfoSyncMessage());
        Tell(new CafeFurnitureDeployAllMessage());
        var view = ClientSaveDataRepository.Instance.Get<CafeCameraSaveData>();
        view.SetDefaultData();
        // The defaults are saved before the open screen takes its camera from the saved data; a
        // closed screen is skipped.
        view.Save();
        UIManager.Instance.GetOpened<UICafe>()?.SetCameraBySaveData();
    }
}
