/*
 * Carries the data for listing and saving echelons, and for listing, saving and renaming their
 * presets. Save calls send a whole record and get a record of the same type back, whereas the
 * rename call sends an index and a label and gets the whole preset group back. Request and
 * response of a pair share one Protocol value.
 */
namespace Zorv.Network;

public class EchelonListRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Echelon_List;
}

public class EchelonListResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Echelon_List;
    public List<EchelonDB>? EchelonDBs { get; set; }
    /// <summary>
    /// Delivered outside EchelonDBs, so code that walks the list alone does not see this property.
    /// </summary>
    public EchelonDB? ArenaEchelonDB { get; set; }
}

public class EchelonSaveRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Echelon_Save;
    public EchelonDB? EchelonDB { get; set; }
    public List<ClanAssistUseInfo>? AssistUseInfos { get; set; }
}

public class EchelonSaveResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Echelon_Save;
    public EchelonDB? EchelonDB { get; set; }
}

public class EchelonPresetListRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Echelon_PresetList;
}

public class EchelonPresetListResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Echelon_PresetList;
    /// <summary>
    /// An array, unlike the lists used elsewhere here, so its length is fixed once it is created.
    /// </summary>
    public EchelonPresetGroupDB[]? PresetGroupDBs { get; set; }
}

public class EchelonPresetSaveRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Echelon_PresetSave;
    public EchelonPresetDB? PresetDB { get; set; }
}

public class EchelonPresetSaveResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Echelon_PresetSave;
    public EchelonPresetDB? PresetDB { get; set; }
}

public class EchelonPresetGroupRenameRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Echelon_PresetGroupRename;
    /// <summary>
    /// Plain int that defaults to 0, so a forgotten index looks the same as a request for index 0.
    /// </summary>
    public int PresetGroupIndex { get; set; }
    public string? PresetGroupLabel { get; set; }
}

public class EchelonPresetGroupRenameResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Echelon_PresetGroupRename;
    public EchelonPresetGroupDB? PresetGroupDB { get; set; }
}
