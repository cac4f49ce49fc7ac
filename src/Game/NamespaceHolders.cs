namespace Zorv.Screens { internal static class NamespaceHolder; }
namespace Zorv.Ui { internal static class NamespaceHolder; }
