# find_package(Veltramond COMPONENTS editor charts) brings the targets Veltramond::editor and Veltramond::charts.

include(CMakeFindDependencyMacro)
include(${CMAKE_CURRENT_LIST_DIR}/VeltramondTargets.cmake)

find_dependency(ICU 70 COMPONENTS uc i18n data)
find_dependency(EXPAT)
if(TARGET Veltramond::platform)
  find_dependency(Qt6 6.4 COMPONENTS Core Gui Widgets PrintSupport DBus)
  find_dependency(XercesC)
endif()

foreach(component ${Veltramond_FIND_COMPONENTS})
  if(TARGET Veltramond::${component})
    set(Veltramond_${component}_FOUND TRUE)
  elseif(Veltramond_FIND_REQUIRED_${component})
    set(Veltramond_FOUND FALSE)
    set(Veltramond_NOT_FOUND_MESSAGE "Veltramond has no library \"${component}\".")
  endif()
endforeach()
