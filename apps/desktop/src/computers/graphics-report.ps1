# AdapterRAM has 32 bits and stops at 4 GB; the driver keeps the real size in the registry.
$ErrorActionPreference = 'Stop'
$set = 'HKLM:\SYSTEM\CurrentControlSet'
$adapters = @(foreach ($adapter in Get-CimInstance -ClassName Win32_VideoController) {
  $memorySize = $null
  try {
    $driver = (Get-ItemProperty -LiteralPath ($set + '\Enum\' + $adapter.PNPDeviceID)).Driver
    $size = (Get-ItemProperty -LiteralPath ($set + '\Control\Class\' + $driver)).'HardwareInformation.qwMemorySize'
    if ($size -is [byte[]]) {
      $total = [double]0
      for ($at = $size.Length - 1; $at -ge 0; $at--) { $total = $total * 256 + $size[$at] }
      $size = $total
    }
    if ($null -ne $size) { $memorySize = [double]$size }
  } catch {}
  $adapterRam = $null
  if ($null -ne $adapter.AdapterRAM) { $adapterRam = [double]$adapter.AdapterRAM }
  [pscustomobject]@{
    name = [string]$adapter.Name
    pnpDeviceId = [string]$adapter.PNPDeviceID
    adapterRam = $adapterRam
    memorySize = $memorySize
  }
})
ConvertTo-Json -InputObject $adapters -Compress
